/** Shows on a test map, for unit tests. */

import { vi } from 'vitest';
import { app } from '../src/core/app';
import type { SlideInfo } from '../src/protocol/slides/show';
import { SlideShowPresenter } from '../src/slideshow/presenter/SlideShowPresenter';
import { addTestLayer, createTestMap, type TestMap } from './testMap';

/**
 * A presenter on a fresh test map, whose document layer has to be there before the presenter is
 * made. The rest of the test map is handed on, so sent messages and notices can be looked at too.
 */
export function createTestPresenter(): TestMap & { presenter: SlideShowPresenter } {
	const page = createTestMap();
	const { map, notices } = page;
	addTestLayer(map, { _map: map, _viewId: 1 });
	// Added to the stub that `createTestMap` has made. Its `showSnackbar` fills `notices`, so the
	// same list tells whether a snackbar is shown.
	Object.assign(map.uiManager, {
		hasSnackbar: (label: string) => notices.includes(label),
		closeSnackbarWithLabel: (label: string) => notices.splice(notices.indexOf(label), 1),
		shouldShowPresenterConsole: () => false,
		_showBlockNotice() {},
	});
	vi.spyOn(app.slidra, 'areAllSlidesHidden').mockReturnValue(false);
	const presenter = new SlideShowPresenter(map);
	map.slideShowPresenter = presenter;
	return { ...page, presenter };
}

/** As the server does it. */
export function describeSlides({ map }: TestMap, slides: Partial<SlideInfo>[], more: object = {}): void {
	const size = { slideWidth: 16, slideHeight: 9 };
	// A slide's own values come last and win: `{ slideWidth: 4 }` makes a slide of 4 by 9.
	const described = slides.map((slide) => ({ ...size, ...slide }) as SlideInfo);
	// `more` can replace the document's size or even the slides in the same way.
	map.fire('presentationinfo', { docWidth: 16, docHeight: 9, slides: described, ...more });
}
