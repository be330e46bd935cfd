/** The page's side of the measurement of frames: scrolls evenly through the client that runs there. */

import type { ScrollSection } from '../src/canvas/sections/scrolling/ScrollSection';
import type { AppState } from '../src/core/app';
import { isComplete, nextFrame } from './scrollingPage';

/** Core pixels a frame: a page takes a sixth of a second. */
const STEP = 100;

/** Of 100 frames on the way to the document's end, those that show the same as the one before, or gaps. */
export async function measure(): Promise<number> {
	const { app } = window as unknown as { app: AppState };
	while (!isComplete(app)) await nextFrame();
	const { sectionContainer } = app;
	const scroll = sectionContainer.getSectionWithName<ScrollSection>('scroll')!;
	const { scrollProperties } = app.activeDocument.activeLayout;
	let frames = 0;
	let wasted = 0;
	for (let before = -1; before !== scrollProperties.viewY; frames++) {
		before = scrollProperties.viewY;
		const paintedBefore = sectionContainer._paintedAt;
		scroll.scrollVerticalWithOffset(STEP);
		await nextFrame();
		if (sectionContainer._paintedAt === paintedBefore || !isComplete(app)) wasted++;
	}
	return (100 * wasted) / frames;
}
