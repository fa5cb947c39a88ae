#include "engine/app/application.h"

int main(int count, char** words) {
    int status = 0;
    const auto options = readOptions(count, words, status);
    if (!options) return status;
    Application application(*options);
    return application.run("_Setup_scene");
}
