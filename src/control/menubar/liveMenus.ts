/**
 * Entries that come while the document is open: its languages, its page styles, and the host's buttons, which have no
 * toolbar while the document is only read. They join the menus as data, so that each later build has them too.
 */

import { _VYX } from '../../app/commandTexts/commandLabel';
import { _ } from '../../core/translate';
import type { MapEvents } from '../../map/events';
import { languageCommand, languagesToOffer } from '../menus/languages';
import { findEntry } from './building';
import { action, type MenuEntry } from './definitions/MenuEntry';
import type { Menubar } from './Menubar';

/** By this command the engine names its styles. */
const STYLES = '.vyx:StyleApply';

/** The submenus of languages by what they are for, the entry that each begins with, and where "More..." leads. */
const languageScopes: [scope: string, none: string, more: string][] = [
	['Current', 'noneselection', 'morelanguages-selection'],
	['Paragraph', 'noneparagraph', 'morelanguages-paragraph'],
	['Default', 'nonelanguage', 'morelanguages-all'],
];

export const liveMenus = {
	_onInitLanguagesMenu(this: Menubar): void {
		for (const [scope, noneId, moreId] of languageScopes) {
			const submenu = this._findMenuWith(noneId);
			const none = submenu?.menu?.find(({ id }) => id === noneId);
			if (!submenu || !none) continue;
			submenu.menu = [
				...languagesToOffer().map(({ translated, neutral }) => ({
					name: translated,
					vyx: languageCommand(`${scope}_${neutral}`),
				})),
				action(moreId, _('More...')),
				{ type: 'separator' },
				{ name: _('Reset to Default Language'), vyx: languageCommand(`${scope}_RESET_LANGUAGES`) },
				none,
			];
			this._rebuildMenuWith(noneId, submenu.menu);
		}
	},

	_onStyleMenu(this: Menubar, { commandName }: MapEvents['updatetoolbarcommandvalues']): void {
		if (commandName === STYLES) this._offerPageStyles();
	},

	/** Each page style has its own header and footer. */
	_offerPageStyles(this: Menubar): void {
		const values = this._map!._docLayer._toolbarCommandValues.get(STYLES);
		const styles = (values as { HeaderFooter?: unknown } | undefined)?.HeaderFooter;
		if (!Array.isArray(styles)) return;
		for (const [id, command] of [
			['insertheader', '.vyx:InsertPageHeader'],
			['insertfooter', '.vyx:InsertPageFooter'],
		]) {
			const entries = styles.map(String).map((style) => ({
				name: _(style),
				vyx: `${command}?PageStyle:string=${encodeURIComponent(style)}&`,
				tag: style,
			}));
			const submenu = this._findMenuWith(id);
			if (submenu) {
				submenu.menu = [...submenu.menu!.filter((entry) => entry.id === id), ...entries];
				this._rebuildMenuWith(id, submenu.menu);
			}
			const onPhones = this._findSubMenuByName(this.options.mobileInsertMenu.text, _VYX(command, 'text'));
			if (onPhones) onPhones.menu = entries;
		}
	},

	_findMenuWith(this: Menubar, id: string): MenuEntry | undefined {
		const docType = this._map!.getDocType();
		if (!docType) return undefined;
		const isPhone = window.mode.isSmallScreenDevice();
		const menus = isPhone ? this.options[`mobile${docType}`] : this.options[docType];
		return findEntry(menus, ({ menu }) => menu?.some((entry) => entry.id === id) ?? false);
	},

	/** The list on the page that holds the entry gets others. */
	_rebuildMenuWith(this: Menubar, id: string, entries: MenuEntry[]): void {
		document.getElementById(`menu-${id}`)?.parentElement?.replaceChildren(...this._createMenu(entries));
	},

	/** The host's button is asked for again after each build of the bars. */
	_addMenu(this: Menubar, { id, label }: MapEvents['addmenu']): void {
		if (this._hostButtons.some((entry) => entry.id === id)) return;
		this._hostButtons.unshift(action(id, label, { postmessage: true }));
		this.refresh();
	},
};
