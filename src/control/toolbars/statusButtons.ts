/** The buttons of the status bar: the language of the text, and the zoom. */

import { app } from '../../core/app';
import { _ } from '../../core/translate';
import type { JSDialogBuilder } from '../jsdialog/builder/JSDialogBuilder';
import type { DropdownEntry } from '../jsdialog/dropdown/DropdownEntry';
import { OpenDropdown } from '../jsdialog/dropdown/dropdowns';
import { CloseAllDropdowns } from '../jsdialog/dropdown/openDropdowns';
import { part } from '../jsdialog/layout/frames';
import { languageCommand, languagesToOffer } from '../menus/languages';
import { Tooltip } from '../tooltips/Tooltip';

/** Levels of the zoom on which the document stands still: from a half to three times its size. */
const zoomLevels = [6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16];
/**
 * Both of these are the id of an entry and also the command that is dispatched when it is chosen.
 */
const FIT = 'fitwidthzoom';
const ALL_LANGUAGES = 'languagemenu';

/** Its menu opens with the entries of then. Who has chosen one is in the document again. */
function menuButton(
	parent: HTMLElement,
	{ map }: JSDialogBuilder,
	id: string,
	tooltip: string,
	entries: () => DropdownEntry[],
	choose: (id: string) => void,
): HTMLButtonElement {
	const button = part('button', 'ui-badge', parent);
	button.type = 'button';
	button.id = id;
	button.ariaHasPopup = 'menu';
	button.dataset.vexatip = tooltip;
	Tooltip.attachEventListener(button, map);
	// Keeps the focus where it was while the mouse is pressed.
	button.addEventListener('mousedown', (event) => event.preventDefault());
	button.addEventListener('click', () => {
		// The entries are asked for at each click, so the mark for the current one is up to date.
		OpenDropdown(id, button, entries(), (_type, event, _object, _data, entry) => {
			if (event !== 'selected') return false;
			// The document gets the focus before the choice is carried out, so that whatever the
			// choice opens can take the focus and keep it.
			CloseAllDropdowns();
			map.focus();
			choose((entry as DropdownEntry).id!);
			return true;
		});
	});
	return button;
}

export function languageButton(parent: HTMLElement, builder: JSDialogBuilder): void {
	const { map } = builder;
	const entries = () => {
		// Only the part before the first semicolon is compared: "A;B" marks the language whose
		// neutral name is "A". String() lets the split work where there is no value yet.
		const current = String(map.stateChangeHandler.getItemValue('LanguageStatus')).split(';')[0];
		const offered = languagesToOffer().map(({ translated, neutral }) =>
			choice(neutral, translated, neutral === current),
		);
		return [...offered, { type: 'separator' }, { id: ALL_LANGUAGES, text: _('More...') }];
	};
	// All entries but the last stand for a language, and their id is its neutral name, which goes
	// into the command for the engine.
	menuButton(parent, builder, 'languagestatus', _('Text Language'), entries, (id) => {
		if (id === ALL_LANGUAGES) app.dispatcher.dispatch(id);
		else map.sendVyxCommand(languageCommand(`Current_${id}`));
	});
}

/**
 * The order of the calls is the order on the page: out, level, in. The level in the middle opens
 * the menu of zooms and shows the present one as its text.
 */
export function zoomButtons(parent: HTMLElement, builder: JSDialogBuilder): void {
	const { map } = builder;
	const group = part('div', 'ui-statusbar-zoom', parent);
	const step = (command: string, text: string) =>
		builder.build(group, [{ id: `status-${command}`, type: 'customtoolitem', command, text, noLabel: true }]);
	step('zoomout', _('Zoom Out'));
	const level = menuButton(group, builder, 'zoom', _('Zoom'), zoomEntries, (id) => {
		// Other ids are levels written as text, as "10", hence Number().
		if (id === FIT) app.dispatcher.dispatch(id);
		else app.zoomControl.zoomTo(Number(id), null, true);
	});
	step('zoomin', _('Zoom In'));
	const show = () => {
		level.textContent = percentOf(map.getZoom());
	};
	map.on('zoomlevelschange', show, map.signal);
	// The event tells only of changes, so the first text is set by hand.
	show();
}

function zoomEntries(): DropdownEntry[] {
	// The zoom may lie between two levels: 10.4 marks 10. Beyond the list, as at 18, no entry is
	// marked.
	const current = Math.round(app.map.getZoom());
	return [
		{ id: FIT, text: _('Fit Width'), separatorAfter: true },
		...zoomLevels.map((level) => choice(String(level), percentOf(level), level === current)),
	];
}

function choice(id: string, text: string, isCurrent: boolean): DropdownEntry {
	return { id, text, checked: isCurrent, selected: isCurrent };
}

function percentOf(level: number): string {
	// The percent style multiplies by 100 and rounds to whole numbers: a factor of 0.833 reads as
	// 83%, written as the locale does.
	return app.map.zoomToFactor(level).toLocaleString(String.locale, { style: 'percent' });
}
