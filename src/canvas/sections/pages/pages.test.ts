/*
 * Adds sections for page elements, header and footer lines and invalidated areas to a freshly
 * opened test document, and checks what becomes of them. Results are read from the section's own
 * state, from the page element it owns, or from the pixels of one canvas column. Work that the
 * layouting service has queued must be run by hand before its effect can be seen.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { openTestDocument, type TestDocument } from '../../../../test/testDocument';
import { app } from '../../../core/app';
import { SimplePoint } from '../../../geometry/SimplePoint';
import { HTMLObjectSection } from '../HTMLObjectSection';
import { HeaderFooterBoundarySection } from './HeaderFooterBoundarySection';
import { InvalidationRectangleSection } from './InvalidationRectangleSection';
import '../../../dom/theme.css';

let opened: TestDocument;
beforeEach(() => {
	opened = openTestDocument();
});
// The last test fakes timers, which would otherwise stay faked for whatever runs next.
afterEach(() => vi.useRealTimers());

/** The heights, in core pixels, at which a column of the canvas is neither white nor the ground. */
function marksIn(x: number): number[] {
	const { sections } = opened;
	sections.redrawNow();
	const { data } = sections.context.getImageData(x, 0, 1, sections.height);
	// The column is one pixel wide with four bytes per pixel, so `y * 4` is the red value of row
	// y. Below 100 counts as a mark.
	return [...Array(sections.height).keys()].filter((y) => data[y * 4] < 100);
}

test('a page element follows its place in the document', () => {
	const section = new HTMLObjectSection('note', 100, 20, new SimplePoint(1500, 3000), 'note');
	document.body.append(section.getHTMLObject());
	opened.map.getCursorOverlayContainer = () => document.body;
	opened.sections.addSection(section);
	const place = () => {
		// The loop has no body: it runs queued tasks until none is left, as the element is placed
		// by one of them.
		while (app.layoutingService.runTheTopTask());
		return section.htmlPosition;
	};
	const [x, y] = place();
	// 3000 twips at 15 to the CSS pixel are 200. Scrolling takes device pixels, hence `dpiScale`
	// below, and 150 further down leaves 50.
	expect(y).toBe(200);
	app.activeDocument.activeLayout.scrollTo(0, 150 * app.dpiScale);
	expect(place()).toEqual([x, 50]);
	section.setShowSection(false);
	place();
	expect(section.getHTMLObject().hidden).toBe(true);
	opened.sections.removeSection('note');
	expect(section.getHTMLObject().isConnected).toBe(false);
});

test('the header ends with a line where the engine says, and the footer has one only if it is named', () => {
	const section = new HeaderFooterBoundarySection();
	opened.sections.addSection(section);
	// The header starts at -10 and is 1510 high, so it ends at 1500 twips, which is 100 CSS
	// pixels.
	section.update({ page: '0, 0, 12240, 15840', header: '1440, -10, 9360, 1510', footer: '1, 2' });
	const { myTopLeft } = section;
	// A dash is 8 pixels long. The label stands further to the right.
	expect(marksIn(myTopLeft[0] + 2)).toEqual([100 * app.dpiScale]);
	section.update({ hide: true });
	expect([section.size, section.position]).toEqual([
		[0, 0],
		[0, 0],
	]);
	expect(marksIn(myTopLeft[0] + 2)).toEqual([]);
});

test('of the last invalidations five are shown, and they go one by one', () => {
	vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
	// Six are set and the newest stands first, so number 0 is the one that falls out.
	for (let i = 0; i < 6; i++) InvalidationRectangleSection.setRectangle(i, 0, 10, 10);
	const section =
		opened.sections.getSectionWithName<InvalidationRectangleSection>('invalidation rectangles')!;
	const count = () => section.sectionProperties.rectangleList.length;
	expect(section.sectionProperties.rectangleList.map(([x]) => x)).toEqual([5, 4, 3, 2, 1]);
	// The first goes after 2000 ms, as 1999 still leaves five, and then one goes every 1000 ms.
	const counts = [1999, 1, 1000, 1000, 1000, 1000].map((time) => {
		vi.advanceTimersByTime(time);
		return count();
	});
	expect(counts).toEqual([5, 4, 3, 2, 1, 0]);
	// The section outlives its last rectangle: a further second and the queued tasks have to run
	// before it is gone.
	vi.advanceTimersByTime(1000);
	while (app.layoutingService.runTheTopTask());
	expect(opened.sections.doesSectionExist(section.name)).toBe(false);
});
