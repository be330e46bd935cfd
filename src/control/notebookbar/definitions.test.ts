/** Goes through all that the ribbons offer. */

import { beforeEach, expect, test, vi } from 'vitest';
import { icons } from '../../../icons/table';
import { createTestMap } from '../../../test/testMap';
import { commandLabels } from '../../app/commandTexts/commandLabels';
import { QFUtil } from '../../app/QFUtil';
import { app } from '../../core/app';
import { Browser } from '../../dom/Browser';
import { setFeatureFlags } from '../../initialization/featureflags';
import { Dispatcher } from '../../map/commands/Dispatcher';
import type { DocumentView } from '../../map/DocumentView';
import type { KeyTip, WidgetJSON } from '../../protocol/dialogs/widgets';
import type { DocumentType } from '../../protocol/session';
import { lettersOf } from '../keyTips/ribbonTips';
import { createNotebookbar } from './definitions';
import type { OverflowGroupJSON } from './overflowGroup';
import { keyTip } from './ribbonTab';

let map: DocumentView;
beforeEach(() => {
	// Also what the client can't do yet.
	vi.spyOn(Dispatcher, 'isOfFamily').mockReturnValue(true);
	map = createTestMap().map;
	setFeatureFlags(Browser);
	// `NotebookbarBase` looks both places up by id in its constructor and listens there, so they
	// have to exist before a test creates a ribbon.
	document.body.insertAdjacentHTML('afterbegin', '<i id="notebookbar-tabs"></i><i id="notebookbar"></i>');
	// Nothing is hidden by the host and it adds no buttons, so the checks see the full ribbon.
	Object.assign(map.uiManager, {
		customButtons: [],
		isCommandVisible: () => true,
		isButtonVisible: () => true,
		isButtonEnabled: () => true,
	});
});

/**
 * A parent comes before its children and is kept itself, so groups and toolboxes are checked for
 * tips and ids as well.
 */
function flatten(widgets: WidgetJSON[]): WidgetJSON[] {
	return widgets.flatMap((widget) => [widget, ...flatten(widget.children ?? [])]);
}

/** What can't be typed, as something else is reached before. */
function unreachable(tips: (KeyTip | undefined)[]): string[] {
	// Empty letters have to go: every string starts with the empty one, so a single widget without
	// a tip would make all others count as unreachable.
	const letters = tips.map((tip = {}) => lettersOf(tip)).filter(Boolean);
	// Of "F", "FA" and "B" this returns "FA", because typing F is already a hit. Places are
	// compared and not letters, so "F" given twice is reported twice.
	return letters.filter((own, at) => letters.some((other, place) => place !== at && own.startsWith(other)));
}

/**
 * The widget's own icon wins, then its command, then the part of the id behind the colon: "a:b"
 * gives "b", and a plain "a" gives "a".
 */
function iconOf({ id = '', command, icon }: WidgetJSON): string {
	const [name, menu = name] = id.split(':');
	return icon ? QFUtil.getIconNameOfIcon(icon) : QFUtil.getIconNameOfCommand(command ?? menu);
}

const types: DocumentType[] = ['text', 'spreadsheet', 'presentation', 'drawing'];

test.each(types)('each tab and button for a %s has its name, its icon and letters that reach it', (type) => {
	const ribbon = createNotebookbar(map, type);
	const pages = ribbon.impl
		.getTabsJSON()
		.map(({ name, children = [] }) => ({ name, widgets: flatten(children) }));
	// The pages are described once, before this loop, while `lettersOf` runs anew in each pass,
	// after the language was set.
	for (const language of ['en', 'de']) {
		app.UI = { language: { fromURL: language } };
		// The switch of modes stands beside the tabs.
		const top = [...ribbon.getTabs(), ...ribbon.getDefaultToolItems(), { accessibility: keyTip('VM') }];
		expect(unreachable(top.map(({ accessibility }) => accessibility)), language).toEqual([]);
		for (const { name, widgets } of pages) {
			// Those of groups serve only while they are folded.
			const tips = widgets.map((widget) =>
				widget.type === 'overflowgroup'
					? (widget as OverflowGroupJSON).more?.accessibility
					: widget.accessibility,
			);
			// Tips are compared within one page only, so different tabs may use the same letters.
			expect(unreachable(tips), `${name} in ${language}`).toEqual([]);
		}
	}

	const buttons = pages
		.flatMap(({ widgets }) => widgets)
		.filter((widget) => /toolitem$|menubutton$/.test(widget.type));
	// With hardly any buttons found, the checks below would pass on empty lists and prove nothing.
	expect(buttons.length).toBeGreaterThan(5);
	// A text that merely repeats its command, such as "Foo" for ".vyx:Foo", counts as a missing
	// label, unless that word is itself among the known labels.
	const isNamed = ({ text, command = '' }: WidgetJSON) =>
		text && (`.vyx:${text}` !== command || commandLabels.has(text));
	expect(buttons.filter((button) => !isNamed(button)).map(({ id }) => id)).toEqual([]);
	expect(buttons.filter((button) => !(iconOf(button) in icons)).map(({ id }) => id)).toEqual([]);
	// Ids are collected across all pages, because the ribbon finds widgets by id alone. Widgets
	// without one are left out, and a repeated id is listed from its second place on.
	const ids = pages.flatMap(({ widgets }) => widgets.map(({ id }) => id).filter(Boolean));
	expect(ids.filter((id, at) => ids.indexOf(id) !== at)).toEqual([]);
});
