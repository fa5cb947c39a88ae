#pragma once
#include <btBulletCollisionCommon.h>

/// Finds which boxes overlap. Bullet's own class sorts its tree by the addresses of the nodes, so
/// that two runs of the same game drift apart; this one keeps the tree in shape without that.
class SteadyBroadphase final : public btDbvtBroadphase {
public:
    /// After each step: pairs are found at once when a box moves, so only old ones have to go.
    void calculateOverlappingPairs(btDispatcher* dispatcher) override {
        keepBalanced();
        btBroadphasePairArray& pairs = m_paircache->getOverlappingPairArray();
        for (int i = pairs.size() - 1; i >= 0; --i) {
            auto* a = static_cast<btDbvtProxy*>(pairs[i].m_pProxy0);
            auto* b = static_cast<btDbvtProxy*>(pairs[i].m_pProxy1);
            if (!Intersect(a->leaf->volume, b->leaf->volume))
                m_paircache->removeOverlappingPair(a, b, dispatcher);
        }
    }

    btDbvt& tree() { return m_sets[0]; }

private:
    /// Takes one leaf out and puts it back where it fits best now, another one each time.
    void keepBalanced() {
        if (tree().empty()) return;
        btDbvtNode* node = tree().m_root;
        for (unsigned way = tree().m_opath++; node->isinternal(); way >>= 1)
            node = node->childs[way & 1];
        tree().update(node);
    }
};
