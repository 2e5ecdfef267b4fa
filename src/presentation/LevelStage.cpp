#include "presentation/LevelStage.h"

#include "level/LevelDefinition.h"
#include "presentation/LevelView.h"
#include "presentation/tilesets/TilesetSystem.h"

namespace warren {

LevelStage::LevelStage(HeadlessGame& game, Media& media)
    : _game(game), _loop(game.GetScene()), _view(&game.GetScene().Create("LevelView").AddComponent<LevelView>()) {
    _view->Watch(game.Manager(), media);
    _view->Owner().AddComponent<TilesetSystem>().Watch(*_view);
}

void LevelStage::Draw(Renderer& renderer, float aspect) {
    const Coordinate size = _game.Environment().Definition().gridSize;
    const float width = static_cast<float>(size.x);
    const float height = static_cast<float>(size.y);
    _view->view = {{width / 2, height / 2}, std::max(height / 2, width / 2 / aspect) + 1, aspect};

    if (!_stillGround) {
        _stillGround = std::make_unique<DrawBuffer>();
        _view->Owner().GetComponent<TilesetSystem>()->KeepStillGroundIn(*_stillGround);
    }
    _pictures.Clear();
    _view->Draw(_pictures);
    renderer.Clear({0.27f, 0.71f, 0.86f, 1});
    renderer.Draw(_pictures, _view->view);
}

} // namespace warren
