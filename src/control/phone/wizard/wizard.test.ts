/*
 * Checks how descriptions are reshaped for a phone before any widget is built from them: a context
 * menu into rows, and the sidebar into fewer panels. Both tests pass plain objects and compare the
 * resulting structure. The menu comes back as a new tree, while the sidebar is changed in place,
 * so the second test reads its result from the object that it passed.
 */
import { expect, test, vi } from 'vitest';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import { getMenuStructureForMobileWizard } from './menus';
import { arrangeSidebar } from './sidebarLayout';

test('a context menu becomes rows: what is not offered is left out', () => {
	const callback = vi.fn();
	const { children } = getMenuStructureForMobileWizard({
		copy: { name: '<b>Copy</b> it', isHtmlName: true, callback, items: {} },
		sep1: { name: 'no row' },
		hidden: { name: 'Hidden', visible: () => false },
		'.vyx:Cut': { name: 'Cut', _checked: () => true, _image: 'Cut' },
		format: { name: 'Format', command: '.vyx:FormatMenu', items: { '.vyx:Bold': { name: 'Bold' }, sep: {} } },
	});
	const row = { type: 'menuitem', enabled: true, children: [] };
	// Keys that are undefined don't count for toEqual, so the rows needn't name them.
	expect(children).toEqual([
		{ ...row, text: 'Copy it', executionType: 'callback', command: 'copy', callback, hyperlink: true },
		{ ...row, text: 'Cut', executionType: 'command', command: '.vyx:Cut', checked: true, iconCommand: 'Cut' },
		{
			type: 'submenu',
			id: 'formatmenu',
			enabled: true,
			text: 'Format',
			executionType: 'menu',
			command: '.vyx:FormatMenu',
			children: [{ ...row, text: 'Bold', executionType: 'command', command: '.vyx:Bold' }],
		},
	]);
});

test('the sidebar on a phone has the styles with the text, and leaves out what has no room', () => {
	const panel = (name: string, ...ids: string[]): WidgetJSON => ({
		type: 'panel',
		name,
		children: [{ type: 'grid', children: ids.map((id) => ({ type: 'toolbox', id })) }],
	});
	const arranged = (docType: 'text' | 'spreadsheet') => {
		// The toolbox before the deck gets dropped, which makes the deck the first child
		// afterwards.
		const children = [
			{ type: 'toolbox', id: 'tabs' },
			{
				type: 'deck',
				children: [
					panel('StylesPropertyPanel', 'style', 'stylenew'),
					panel('TextPropertyPanel', 'font', 'spacingbar', 'cellbordertype'),
				],
			},
		];
		const data = { children };
		arrangeSidebar(data, docType);
		const [deck] = data.children;
		return (deck.children as WidgetJSON[]).map(({ children }) => children![0].children!.map(({ id }) => id));
	};
	// In a text the style joins the front of the text panel; in a sheet its whole panel goes.
	expect(arranged('text')).toEqual([['style', 'font', 'borderstyle']]);
	expect(arranged('spreadsheet')).toEqual([['font', 'borderstyle']]);
});
