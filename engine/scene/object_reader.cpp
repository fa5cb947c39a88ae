/*
 * Builds sleeping objects from JSON in two passes. The first makes the objects, copies templates,
 * applies what the file changes in them and queues each component with its JSON. The second reads
 * the queued fields, when all objects of the file exist and references can name those that come
 * later. The reader keeps track of the object and component it stands at: relative paths start
 * there and messages name them. The queue points into the JSON, which has to stay alive until the
 * second pass is over.
 */
#include "engine/scene/object_reader.h"

#include <algorithm>

std::vector<SceneObject*> ObjectReader::readScene(const Json& json, Scene& scene) {
    if (!json["objects"].isList()) wrong("a list \"objects\"", json["objects"]);
    for (const Json& one : json["objects"].list())
        if (SceneObject* made = readObject(one, &scene, nullptr)) tops.push_back(made);
    readFields();
    return tops;
}

void ObjectReader::readTemplate(const Json& json, SceneObject*& made) {
    inTemplate = true;
    made = readObject(json, nullptr, nullptr);
    if (!made) return;
    // Has to be filled before the fields are read: in a template's file "/" leads to the front of
    // this list.
    tops.push_back(made);
    // While the template stands here, an object that names it as its own template is refused, as
    // it would be copied unfinished. The list is shared by all readers, so this also holds for
    // other files read in the meantime.
    halfRead.push_back(made);
    readFields();
    halfRead.pop_back();
}

SceneObject* ObjectReader::readObject(const Json& json, Scene* scene, SceneObject* parent,
                                      std::span<SceneObject* const> inherited) {
    // Until the object is made the reader stands at its parent, so a child that is no table is
    // reported under the parent's path. Each way out puts the former place back.
    SceneObject* const outer = std::exchange(object, parent);
    SceneObject* made = nullptr;
    if (!json.isTable()) {
        wrong("an object: a table", json);
        object = outer;
        return nullptr;
    }

    // A child with the name of one that came with its parent's template changes that one.
    const std::string_view name = json["name"].text();
    const Json& wanted = json["template"];
    const SceneObject* original = wanted.isNull() ? nullptr : templates::find(wanted.text());
    const bool isInItself = std::find(halfRead.begin(), halfRead.end(), original) != halfRead.end();
    if (isInItself) original = nullptr;
    // A child with a template of its own is not matched by name; it becomes a new copy beside the
    // inherited ones. Of several inherited children with the same name the first is changed.
    if (wanted.isNull())
        for (SceneObject* child : inherited)
            if (!made && !name.empty() && child->name == name) made = child;
    const bool isChange = made || original;
    if (!made)
        made = original ? &Life::copy(*original, scene, parent) : &Life::make("", scene, parent);

    // From here on messages name the new object. An unknown template is therefore reported under
    // its proper path, and the object is still built without one.
    object = made;
    if (!name.empty()) made->name = name;
    if (!wanted.isNull() && !original) {
        enter("template");
        wrong(isInItself ? "a template that isn't part of itself" : "the name of a template",
              wanted);
        leave();
    }
    for (const auto& [member, value] : json.table()) readMember(*made, member, value);
    std::vector<Component*> ownParts;
    // Stays empty for an object made from nothing, so that two components of one type in its list
    // are both added and the second doesn't change the first.
    if (isChange) ownParts = made->components();
    for (const Json& part : json["components"].list()) readComponent(*made, part, ownParts);
    std::vector<SceneObject*> ownChildren;
    if (isChange)
        for (SceneObject& child : made->children()) ownChildren.push_back(&child);
    for (const Json& child : json["children"].list()) readObject(child, scene, made, ownChildren);
    object = outer;
    return made;
}

void ObjectReader::readMember(SceneObject& made, const std::string& name, const Json& value) {
    enter(name);
    Vec3 vector;
    bool on = true;
    // The name has been set by readObject, so only its kind is checked here.
    if (name == "name") {
        if (!value.isText()) wrong("a text", value);
    } else if (name == "tag") {
        FieldTraits<std::string>::read(made.tag, value, *this);
    } else if (name == "layer") {
        const int layer = layers::find(value.text());
        if (layer < 0)
            wrong("the name of a layer", value);
        else
            made.setLayer(layer);
    } else if (name == "on") {
        FieldTraits<bool>::read(on, value, *this);
        // Turns only the switch. The object is still being built, and setOn() would try to wake
        // it.
        Life::setSwitch(made, on);
    } else if (name == "position") {
        FieldTraits<Vec3>::read(vector, value, *this);
        made.setLocalPosition(vector);
    } else if (name == "rotation") {
        FieldTraits<Vec3>::read(vector, value, *this);
        made.setLocalRotation(fromEuler(vector));
    } else if (name == "scale") {
        // Whatever the read leaves untouched stays at 1.
        vector = Vec3(1);
        FieldTraits<Vec3>::read(vector, value, *this);
        made.setLocalScale(vector);
    } else if (name == "components" || name == "children") {
        if (!value.isList()) wrong("a list", value);
    } else if (name != "template" && name != "note") {
        wrong("a member of an object", value);
    }
    leave();
}

void ObjectReader::readComponent(SceneObject& made, const Json& json,
                                 std::vector<Component*>& inherited) {
    const Type* type = types::find(json["type"].text());
    if (!type || !type->create) {
        enter("components");
        wrong("a known component's \"type\"", json["type"]);
        leave();
        return;
    }
    // What the template brought along is changed, not added a second time: of several of a type the
    // first one by the first.
    const auto own = std::find_if(inherited.begin(), inherited.end(),
                                  [&](const Component* one) { return &one->type() == type; });
    // With two inherited Lights and three in the file, the first two entries change one each, as
    // each match is erased below, and the third is added.
    if (own == inherited.end()) return unread.push_back({Life::add(made, *type), &json});
    unread.push_back({*own, &json});
    inherited.erase(own);
}

void ObjectReader::readFields() {
    for (const Fields& one : unread) {
        // wrong() takes the start of its message from these two, and objectAt() starts relative
        // paths from the object.
        component = one.component;
        object = &one.component->object();
        for (const auto& [name, value] : one.json->table()) {
            if (name == "type" || name == "note") continue;
            enter(name);
            const Type& type = component->type();
            // Fields come first: a type with a field of its own called "enabled" gets that one and
            // not the switch.
            if (const Field* field = type.field(name)) {
                field->kind->read(field->in(static_cast<void*>(one.component)), value, *this);
            } else if (name == "enabled") {
                bool enabled = true;
                FieldTraits<bool>::read(enabled, value, *this);
                one.component->setEnabled(enabled);
            } else {
                wrong(text::join("a field of ", type.name), value);
            }
            leave();
        }
    }
    component = nullptr;
    object = nullptr;
    unread.clear();
}

void ObjectReader::wrong(std::string_view expected, const Json& found) {
    // For the component Door on the object Gate this gives "Gate: Door."; while objects are still
    // being built there is no component, and it ends after the path.
    std::string owner;
    if (object) owner += object->path() + ": ";
    if (component) owner += text::join(component->type().name, '.');
    report(owner, expected, found);
}

SceneObject* ObjectReader::objectAt(std::string_view path) const {
    if (path[0] != '/') {
        SceneObject* from = object;
        // "../Lever" goes up once and leaves "Lever" to look for below; ".." alone is used up and
        // gives the parent itself. Going up beyond the top ends with nullptr.
        while (from && (path == ".." || path.starts_with("../"))) {
            from = from->parent();
            path.remove_prefix(std::min<std::size_t>(3, path.size()));
        }
        return path.empty() || path == "." || !from ? from : from->child(path);
    }
    path.remove_prefix(1);
    if (inTemplate) return path.empty() ? tops.front() : tops.front()->child(path);
    const auto slash = path.find('/');
    // Several top objects may share a name, so the search goes on when the rest of the path isn't
    // found below one of them.
    for (SceneObject* top : tops) {
        if (top->name != path.substr(0, slash)) continue;
        if (slash == path.npos) return top;
        if (SceneObject* found = top->child(path.substr(slash + 1))) return found;
    }
    return nullptr;
}

Tracked* ObjectReader::find(std::string_view name, const Type& type) {
    const bool wantsObject = &type == &typeOf<SceneObject>();
    const char* kind = wantsObject ? "object" : type.name ? type.name : "component";
    SceneObject* named = name[0] == '@' ? templates::find(name.substr(1)) : objectAt(name);
    if (named && wantsObject) return named;
    const Type* wanted = &type;
    // The whole name was no object, so its last part may be a type: "Lamp/Light" looks for a Light
    // on the object Lamp, and a bare "Light" on the own object.
    if (!named && !wantsObject) {  // "Lamp/Light"
        const auto slash = name.rfind('/');
        const Type* last = types::find(name.substr(slash + 1));
        if (last && last->isA(type)) wanted = last;
        if (last) named = objectAt(slash == name.npos ? "." : name.substr(0, slash));
    }
    // An object that exists but has no fitting component is reported as well; the last part of its
    // name isn't tried as a type then.
    if (named)
        for (Component* part : named->components())
            if (part->type().isA(*wanted)) return part;
    wrong(text::join("the name of an existing ", kind), Json(name));
    return nullptr;
}
