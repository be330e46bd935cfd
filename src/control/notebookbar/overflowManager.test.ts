/*
 * Runs the real manager, groups and gallery in a bar that shrinks from 1200 to 200 pixels and
 * grows again. At each width, controls are updated, and now and then a menu or popup is opened
 * first. What must hold is that no control is lost, doubled or moved out of order, and that the
 * look depends on the width alone, not on the way there.
 */
import { expect, test, vi } from 'vitest';
import { createTestMap } from '../../../test/testMap';
import { LayoutingService } from '../../app/LayoutingService';
import { app } from '../../core/app';
import type { WidgetJSON } from '../../protocol/dialogs/widgets';
import { galleryWidgets } from '../gallery/IconView';
import { notebookbarGalleryWidgets } from '../gallery/notebookbarGallery';
import { JSDialogBuilder } from '../jsdialog/builder/JSDialogBuilder';
import { addWidgets } from '../jsdialog/builder/widgetTable';
import { JSDialogHost } from '../jsdialog/host/JSDialogHost';
import { firstWidgets } from '../jsdialog/widgets';
import { toolWidgets } from '../toolButtons/toolWidgets';
import { overflowWidgets } from './overflowManager';

addWidgets(firstWidgets, toolWidgets, galleryWidgets, notebookbarGalleryWidgets, overflowWidgets);

const tool = (id: string, text = id): WidgetJSON => ({ id, type: 'toolitem', text });
const group = (id: string, ...children: WidgetJSON[]): WidgetJSON => {
	return { id, type: 'overflowgroup', name: id, children };
};
const styles = (...names: string[]): WidgetJSON => {
	return { id: 'styles', type: 'iconview', entries: names.map((text, row) => ({ row, text })) };
};
/**
 * Once its group is folded, a click that opens the group's popup takes the place of one on this
 * item's arrow.
 */
const paste = { id: 'paste:Menu', type: 'menubutton', text: 'paste', menu: [{ text: 'As text' }] };
const description = {
	id: 'page',
	type: 'overflowmanager',
	children: [
		group('clipboard', tool('cut'), tool('copy'), paste),
		group('font', tool('bold'), tool('italic'), tool('underline')),
		group('look', { id: 'gallery', type: 'iconviewlist', children: [styles('a', 'b', 'c', 'd', 'e')] }),
		group('broken', { id: 'nothing', type: 'iconviewlist' }),
		group('review', tool('count'), tool('spell'), tool('find')),
	],
};

test('a bar that gets narrow and wide again, while it changes and is used, has every control once', async () => {
	const { map } = createTestMap();
	app.layoutingService = new LayoutingService();
	vi.spyOn(document, 'hasFocus').mockReturnValue(true);
	map.jsdialog = new JSDialogHost().addTo(map);
	const bar = document.createElement('div');
	bar.style.cssText = 'display: flex; width: 1200px';
	document.body.replaceChildren(bar);
	const builder = new JSDialogBuilder({ map, cssClass: 'notebookbar' }, 'notebookbar');
	builder.build(bar, [description]);
	// The manager measures in a resize observer and arranges in a layouting task, so both a frame
	// and the queue are waited for.
	const settled = async () => {
		await new Promise(requestAnimationFrame);
		await new Promise<void>((done) => app.layoutingService.onDrain(done));
	};
	// Buttons that stand for folded groups are left out, since they come and go with the width.
	const controls = () =>
		Array.from(
			bar.querySelectorAll('.vyxbutton, .ui-iconview-window .ui-iconview-entry'),
			({ id }) => id,
		).filter((id) => !id.startsWith('overflow-button'));
	// The button exists all the time and is hidden while its group is open. `overflow-button-font`
	// gives `font`.
	const folded = () =>
		Array.from(bar.querySelectorAll('.ui-overflow-group-button:not(.hidden)'), ({ id }) =>
			id.split('-').at(-1),
		);
	// Kept for the whole test: if an update of `styles` replaced this element, its width would
	// read 0 from then on.
	const gallery = bar.querySelector<HTMLElement>('.ui-iconview-root')!;
	await settled();
	const [all, widest] = [controls(), gallery.offsetWidth];
	// The description has 14 items, 3 + 3 + 5 + 3; buttons that the widgets add themselves count,
	// too.
	expect(all).toHaveLength(17);
	expect(folded()).toEqual([]);

	bar.querySelector<HTMLElement>('#italic-button')!.focus();
	const looks: string[] = [];
	// A mirror image around 200, so each other width comes up once while shrinking and once while
	// growing.
	const widths = [1100, 700, 600, 500, 400, 300, 200, 300, 400, 500, 600, 700, 1100];
	for (const [step, width] of widths.entries()) {
		// A menu, or the popup of a folded group
		if (step % 3 === 0) bar.querySelector<HTMLElement>('#paste .arrowbackground, #paste')!.click();
		// The step in the text shows whether this very update arrived, wherever the button is at
		// the time.
		builder.updateWidget(bar, tool('bold', `bold ${step}`));
		builder.updateWidget(bar, styles('a', 'b', 'c', 'd', String(step)));
		bar.style.width = `${width}px`;
		await settled();
		// Resize observers report after the animation callbacks of a frame, so the task may be
		// queued only when the first wait is over.
		await settled();
		expect(controls(), `at ${width} pixels`).toEqual(all);
		expect(bar.querySelector('#bold .vyxlabel')!.textContent).toBe(`bold ${step}`);
		looks.push(`${folded()} ${gallery.offsetWidth}`);
	}
	// The same room, the same look
	expect(looks.slice(7)).toEqual(looks.slice(0, 6).reverse());
	// Seven different widths allow for seven looks at most; with fewer than four, hardly anything
	// would have been folded or narrowed.
	expect(new Set(looks).size).toBeGreaterThan(3);
	expect(gallery.offsetWidth).toBe(widest);
});
