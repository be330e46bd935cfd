/*
 * Folds a group by hand, without the overflow manager, and changes its controls meanwhile through
 * the builder. The controls have three places to be: the group's content, a hidden container while
 * it is folded, and the popup. The tests check that updates reach them in each place, and that a
 * replaced group leaves no popup behind.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { createTestMap } from '../../../test/testMap';
import { LayoutingService } from '../../app/LayoutingService';
import { app } from '../../core/app';
import type { WidgetJSON } from '../../protocol/dialogs/widgets';
import { JSDialogBuilder } from '../jsdialog/builder/JSDialogBuilder';
import { addWidgets, widget } from '../jsdialog/builder/widgetTable';
import { IsDropdownOpen } from '../jsdialog/dropdown/openDropdowns';
import { JSDialogHost } from '../jsdialog/host/JSDialogHost';
import { firstWidgets } from '../jsdialog/widgets';
import { toolWidgets } from '../toolButtons/toolWidgets';
import { OverflowGroup, type OverflowGroupElement } from './overflowGroup';

// The builder finds widgets by their type, so this has to come before the first `build`.
addWidgets(firstWidgets, toolWidgets, [widget('overflowgroup', OverflowGroup)]);

const tool = (id: string, text = id): WidgetJSON => ({ id, type: 'customtoolitem', text });
const description = {
	id: 'font',
	type: 'overflowgroup',
	name: 'Font',
	children: [tool('bold'), tool('italic')],
};

let bar: HTMLElement;
let builder: JSDialogBuilder;
// A popup and its focus need a real place on the page: an element outside the document can't be
// focused.
beforeEach(() => {
	const { map } = createTestMap();
	app.layoutingService = new LayoutingService();
	vi.spyOn(document, 'hasFocus').mockReturnValue(true);
	map.jsdialog = new JSDialogHost().addTo(map);
	bar = document.createElement('div');
	document.body.append(bar);
	builder = new JSDialogBuilder({ map, cssClass: 'notebookbar' }, 'notebookbar');
	builder.build(bar, [description]);
});

/**
 * Updates and popups may finish in layouting tasks, so expectations wait until the queue is empty.
 */
const settled = () => new Promise<void>((done) => app.layoutingService.onDrain(done));
/**
 * Looked up on each call, because an update may put another element with this id in its place.
 */
const group = () => bar.querySelector<OverflowGroupElement>('#font')!;
/**
 * In document order, so the comparisons below check the order of the controls, too.
 */
const texts = (place: string) =>
	Array.from(bar.querySelectorAll(`${place} .vyxlabel`), ({ textContent }) => textContent);

test('what is updated while its group is folded stands in its place afterwards', async () => {
	group().foldGroup!();
	builder.updateWidget(bar, tool('bold', 'Strong'));
	await settled();
	expect(texts('.hidden-overflow-container')).toEqual(['Strong', 'italic']);

	// The popup is looked for inside `bar` as well; opening it brings the controls there from the
	// hidden container.
	bar.querySelector<HTMLElement>('#overflow-button-font')!.click();
	await settled();
	builder.updateWidget(bar, tool('italic', 'Slanted'));
	await settled();
	expect(texts('.ui-overflow-group-popup')).toEqual(['Strong', 'Slanted']);

	group().unfoldGroup!();
	// There is no wait before this: unfolding has to bring the controls back at once, even out of
	// an open popup.
	expect(texts('#font-content')).toEqual(['Strong', 'Slanted']);
	expect(group().lastElementChild!.id).toBe('font-bottom');
	expect(IsDropdownOpen('overflow-button-font')).toBe(false);
});

test('a group that is replaced while its popup is open comes back unfolded, without the popup', async () => {
	group().foldGroup!();
	bar.querySelector<HTMLElement>('#overflow-button-font')!.click();
	await settled();
	// The same id with other children replaces the whole group, not just a control in it.
	builder.updateWidget(bar, { ...description, children: [tool('underline')] });
	await settled();
	expect(IsDropdownOpen('overflow-button-font')).toBe(false);
	expect(group().isCollapsed!()).toBe(false);
	expect(texts('#font-content')).toEqual(['underline']);
	// When a focused element is removed, the browser falls back to the body; the focus must have
	// been put back into the bar.
	expect(bar.contains(document.activeElement)).toBe(true);
});
