/**
 * Preferences that differ by the type of the document, and toggles of the page itself. The latter report their state
 * as the engine's commands do, so that buttons and menus follow them alike.
 */

import { app } from '../../core/app';
import type { UIManager } from './UIManager';

type Value = string | number | boolean;

export const PresentFrom = { Beginning: 'beginning', CurrentSlide: 'currentslide' } as const;
export const PresentView = { FullScreen: 'fullscreen', Window: 'window' } as const;
type PresentFrom = (typeof PresentFrom)[keyof typeof PresentFrom];
type PresentView = (typeof PresentView)[keyof typeof PresentView];

/** How the page's own switches stand before anybody has used them. */
export const firstToggles = {
	toggledarktheme: false,
	invertbackground: false,
	showannotations: true,
	presenterconsole: false,
	presenttoall: false,
	multipageview: false,
	'viewchanges-hidden': true,
	'viewchanges-inline': false,
	'viewchanges-sidebyside': false,
	viewchanges: false,
};

/** "presentation.ShowPresenterConsole" */
function keyOf(name: string): string {
	return `${app.map.getDocType()}.${name}`;
}

export const documentTypePreferences = {
	/** Stores only what is new. `absent` is what holds as long as nothing is stored. */
	setDocTypePref(name: string, value: Value, absent?: Value): void {
		const known = window.prefs.get(keyOf(name)) ?? absent;
		if (String(known) !== String(value)) window.prefs.set(keyOf(name), value);
	},

	setDocTypeMultiplePrefs(values: Record<string, Value>): void {
		const byKey = Object.entries(values).map(([name, value]) => [keyOf(name), value]);
		window.prefs.setMultiple(Object.fromEntries(byKey));
	},

	getDocTypePref(name: string, absent: string): string {
		return window.prefs.get(keyOf(name), absent);
	},

	getBooleanDocTypePref(name: string, absent = false): boolean {
		return window.prefs.getBoolean(keyOf(name), absent);
	},

	/** A stored value that is none of the choices counts as none. */
	getChoiceDocTypePref<Choice extends string>(
		name: string,
		choices: Record<string, Choice>,
		absent: Choice,
	): Choice {
		const stored = window.prefs.get(keyOf(name));
		return Object.values(choices).find((choice) => choice === stored) ?? absent;
	},

	reportToggleState(commandName: string, on: boolean): void {
		app.map.fire('commandstatechanged', { commandName, state: String(on) });
	},

	// --- How presentations are shown

	shouldShowPresenterConsole(this: UIManager): boolean {
		return this.getBooleanDocTypePref('ShowPresenterConsole', window.mode.isOVDesktop());
	},
	togglePresenterConsole(this: UIManager): void {
		const on = !this.shouldShowPresenterConsole();
		this.setDocTypePref('ShowPresenterConsole', on);
		this.reportToggleState('presenterconsole', on);
	},

	shouldPresentToAll(this: UIManager): boolean {
		return this.getBooleanDocTypePref('PresentToAll');
	},
	togglePresentToAll(this: UIManager): void {
		const on = !this.shouldPresentToAll();
		this.setDocTypePref('PresentToAll', on);
		this.reportToggleState('presenttoall', on);
	},

	getPresentFrom(this: UIManager): PresentFrom {
		return this.getChoiceDocTypePref('PresentFrom', PresentFrom, PresentFrom.Beginning);
	},
	setPresentFrom(this: UIManager, value: PresentFrom): void {
		this.setDocTypePref('PresentFrom', value);
	},

	getPresentView(this: UIManager): PresentView {
		return this.getChoiceDocTypePref('PresentView', PresentView, PresentView.FullScreen);
	},
	setPresentView(this: UIManager, value: PresentView): void {
		this.setDocTypePref('PresentView', value);
	},

	getStartCompareChanges(): boolean {
		return ['true', '1'].includes(window.vexaParams.get('comparechanges'));
	},
};
