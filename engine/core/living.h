#pragma once
#include <array>
#include <iterator>

#include "engine/core/ref.h"

/// Of a list of references those whose things are there, and not their gaps:
///
///     for (Light& lamp : living(lamps)) lamp.setEnabled(false);
template <class List>
class Living {
public:
    explicit Living(List&& list) : list(std::forward<List>(list)) {}

    class Iterator {
    public:
        using Place = decltype(std::begin(std::declval<List&>()));

        Iterator(Place at, Place end) : at(at), end(end) { skipGaps(); }
        auto& operator*() const { return **at; }
        Iterator& operator++() {
            ++at;
            skipGaps();
            return *this;
        }
        bool operator==(std::default_sentinel_t) const { return at == end; }

    private:
        void skipGaps() {
            while (at != end && !*at) ++at;
        }

        Place at, end;
    };
    Iterator begin() { return {std::begin(list), std::end(list)}; }
    std::default_sentinel_t end() const { return {}; }

private:
    List list;  // a reference, unless it was made for the loop
};

template <class List>
Living<List> living(List&& list) {
    return Living<List>(std::forward<List>(list));
}

template <class T, std::size_t count>
Living<std::array<Ref<T>, count>> living(const Ref<T> (&list)[count]) {
    return Living<std::array<Ref<T>, count>>(std::to_array(list));
}
