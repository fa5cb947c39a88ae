#pragma once
#include <span>
#include <string>
#include <vector>

#include "engine/core/record_reader.h"
#include "engine/scene/life.h"

/// Builds objects from the JSON of a scene or template file. A mistake in the file becomes one
/// line that names file, object, component and field; all the rest is still built.
///
///     {"objects": [{
///         "name": "Gate", "tag": "", "layer": "World", "on": true,
///         "position": [0, 0, 0], "rotation": [0, 90, 0], "scale": [1, 1, 1],
///         "template": "gate",
///         "components": [{"type": "Door", "enabled": true, "speed": 2, "lever": "/Room/Lever"}],
///         "children": [ … ]
///     }]}
///
/// References name objects by path: "/Room/Lever" from the top of the file, "Lever" or "../Lever"
/// from the own object, "." the own object, "@gate" a template. For a field that wants a component
/// it is the first one of that kind on the named object; where any kind will do, "Lamp/Light" says
/// which. In a template's file "/" is the template.
class ObjectReader final : private RecordReader {
public:
    using RecordReader::RecordReader;

    /// The objects sleep until somebody wakes them.
    std::vector<SceneObject*> readScene(const Json& json, Scene& scene);
    /// `made` is set before the fields are read: templates may name each other there.
    void readTemplate(const Json& json, SceneObject*& made);

private:
    struct Fields {
        Component* component;
        const Json* json;
    };

    /// `inherited`: the children that the parent has from its template.
    SceneObject* readObject(const Json& json, Scene* scene, SceneObject* parent,
                            std::span<SceneObject* const> inherited = {});
    void readMember(SceneObject& object, const std::string& name, const Json& value);
    /// `inherited`: the components that the object has from its template and that nothing has changed.
    void readComponent(SceneObject& object, const Json& json, std::vector<Component*>& inherited);
    void readFields();
    SceneObject* objectAt(std::string_view path) const;

    void wrong(std::string_view expected, const Json& found) override;
    Tracked* find(std::string_view name, const Type& type) override;

    std::vector<SceneObject*> tops;
    std::vector<Fields> unread;
    SceneObject* object = nullptr;  // where the reader stands
    const Component* component = nullptr;
    bool inTemplate = false;
    static inline std::vector<const SceneObject*> halfRead;  // templates without all their fields
};
