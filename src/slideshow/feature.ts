/** What plays presentations. It is loaded once one is open and the page has nothing else to do. */

import { app } from '../core/app';
import { DocumentView } from '../map/DocumentView';
import { PresenterConsole } from './console/PresenterConsole';
import { RenderContext2d } from './context/RenderContext2d';
import { RenderContextGl } from './context/RenderContextGl';
import { SlideShow as SlideShowFile } from './file/SlideShow';
import { LayerDrawing } from './layers/LayerDrawing';
import { LayerRenderer2d } from './layers/LayerRenderer2d';
import { LayerRendererGl } from './layers/LayerRendererGl';
import { LayersCompositor } from './layers/LayersCompositor';
import { SlideCache } from './layers/SlideCache';
import { SlideCompositor } from './layers/SlideCompositor';
import { MorphMatcher } from './morph/MorphMatcher';
import { SlideMorph } from './morph/SlideMorph';
import { CanvasLoader2d, CanvasLoaderGl } from './overlays/CanvasLoader';
import { PauseTimer, PauseTimer2d, PauseTimerGl } from './overlays/PauseTimer';
import { StaticTextRenderer } from './overlays/StaticTextRenderer';
import { SlideShowHandler } from './playback/SlideShowHandler';
import { SlideShowNavigator } from './playback/SlideShowNavigator';
import { GifRenderer2d } from './players/GifRenderer2d';
import { GifRendererGl } from './players/GifRendererGl';
import { VideoRenderer2d } from './players/VideoRenderer2d';
import { VideoRendererGl } from './players/VideoRendererGl';
import { MetaPresentation } from './presentation/MetaPresentation';
import { MetaSlide } from './presentation/MetaSlide';
import { SlideShowPresenter } from './presenter/SlideShowPresenter';
import { SlideRenderer2d } from './renderer/SlideRenderer2d';
import { SlideRendererGl } from './renderer/SlideRendererGl';
import { createTransition } from './transition/createTransition';
import { ShapeTransitionMask } from './transition/masks/ShapeTransitionMask';
import { TransitionFilterInfo } from './transition/TransitionFilterInfo';
import { VectorCompositor } from './vector/VectorCompositor';

export { slideShowActions as actions } from './actions';
export { slideShowMessages as messages } from './messages';

/** For extensions and the console, as `src/publish.ts` does it with what is there from the start. */
const SlideShow = {
	RenderContextGl,
	RenderContext2d,
	SlideCompositor,
	SlideCache,
	LayersCompositor,
	LayerDrawing,
	LayerRendererGl,
	LayerRenderer2d,
	CanvasLoaderGl,
	CanvasLoader2d,
	PauseTimer,
	PauseTimerGl,
	PauseTimer2d,
	StaticTextRenderer,
	MetaPresentation,
	MetaSlide,
	GifRendererGl,
	GifRenderer2d,
	VideoRendererGl,
	VideoRenderer2d,
	SlideRendererGl,
	SlideRenderer2d,
	MorphMatcher,
	SlideMorph,
	createTransition,
	TransitionFilterInfo,
	ShapeTransitionMask,
	SlideShowPresenter,
	SlideShowHandler,
	SlideShowNavigator,
	VectorCompositor,
	PresenterConsole,
};

/**
 * This is for the compiler alone. At run time the property exists once startShows has run, and
 * whoever reads it earlier gets undefined.
 */
declare global {
	interface Window {
		/**
		 * The type is taken from the object above, so a class added there is known here as well.
		 */
		SlideShow: typeof SlideShow;
	}
}

/**
 * Connects what was loaded to the map: first the names for extensions, then the handler that plays
 * files, then the presenter and its console. It uses app.map at once, so the map has to exist
 * before the call. Each call constructs a new presenter and a new console.
 */
export function startShows(): void {
	window.SlideShow = SlideShow;
	// Not the object that window gets: here the same name stands for the handler class itself.
	// Object.assign adds it without DocumentView having to declare it.
	Object.assign(DocumentView, { SlideShow: SlideShowFile });
	app.map.addHandler('slideShow', SlideShowFile);
	// The handler is looked up under the name given to addHandler, so the two have to stay the
	// same. Enabling it is what makes it listen to the map's events, such as 'fullscreen'.
	app.map.slideShow?.enable();
	app.map.slideShowPresenter = new SlideShowPresenter(app.map);
	// The console is handed the presenter, so the presenter has to be on the map by now.
	app.map.presenterConsole = new PresenterConsole(app.map, app.map.slideShowPresenter);
}
