/** Groups, tabs and what scrolls. */

import type { WidgetJSON } from '../../../src/protocol/dialogs/widgets';

/**
 * Describes a frame with a grid, an expander, two sets of tabs and a scrolled window as nested
 * data. Two helpers build the parts that repeat: one an edit whose text is also its label, the
 * other a set of tabs with such an edit on each page.
 */
const edit = (id: string, label: string): WidgetJSON => ({ type: 'edit', id, text: label, aria: { label } });
/**
 * Tabs and pages are matched by their order, so both arrays have the same count. Ids and texts of
 * tabs begin at 1 but names and pages at 0: the second tab of 'few' has id 2, the name
 * 'few-page-1' and the page 'few-content-1'. The set's id in front keeps two sets apart.
 */
const tabs = (id: string, count: number): WidgetJSON => ({
	type: 'tabcontrol',
	id,
	selected: 1,
	tabs: Array.from({ length: count }, (_, at) => ({
		id: at + 1,
		text: `Tab ${at + 1}`,
		name: `${id}-page-${at}`,
	})),
	children: Array.from({ length: count }, (_, at) => ({
		type: 'tabpage',
		id: `${id}-content-${at}`,
		children: [edit(`${id}-field-${at}`, `On page ${at + 1}`)],
	})),
});

/**
 * In the grid, left and top give the cell, and each label and its edit share a top.
 */
export const layoutSamples: WidgetJSON[] = [
	{
		type: 'frame',
		id: 'spacing',
		children: [
			{ type: 'fixedtext', id: 'spacing-caption', text: 'Spacing' },
			{
				type: 'grid',
				id: 'spacing-grid',
				children: [
					{ type: 'fixedtext', id: 'above-label', text: '~Above', labelFor: 'above', left: 0, top: 0 },
					{
						type: 'edit',
						id: 'above',
						text: '0.5 cm',
						labelledBy: 'above-label',
						left: 1,
						top: 0,
						hexpand: true,
					},
					{ type: 'fixedtext', id: 'below-label', text: '~Below', labelFor: 'below', left: 0, top: 1 },
					{ type: 'edit', id: 'below', text: '1 cm', labelledBy: 'below-label', left: 1, top: 1 },
				],
			},
		],
	},
	{
		type: 'expander',
		id: 'details',
		secondaryText: 'two',
		children: [{ type: 'fixedtext', text: 'Details' }, edit('detail-1', 'First'), edit('detail-2', 'Second')],
	},
	tabs('few', 3),
	tabs('many', 5),
	{
		type: 'scrolledwindow',
		id: 'long-text',
		vertical: { policy: 'always', lower: 0, upper: 20, page_size: 10, value: 0 },
		horizontal: { policy: 'never' },
		children: [{ type: 'fixedtext', id: 'long', text: 'More than there is room for' }],
	},
];
