/**
 * What the entries of a submenu show as it opens: which are checked, which can't be used now, and which have no place
 * in a view that only reads. States are read then, so that nobody has to follow them.
 */

import { app } from '../../core/app';
import { Browser } from '../../dom/Browser';
import { isShown, setChecked, setDisabled, setOffered } from './links';
import type { Menubar } from './Menubar';

/** As data, or as the link that was built of it. */
interface DescribedEntry {
	type?: string;
	vyx?: string;
	id?: string;
	postmessage?: string | boolean;
	/** The page style whose header or footer it switches. */
	tag?: string;
}

type Mark = (link: HTMLElement, menubar: Menubar) => void;

const statusOf = (command: string) => app.map.stateChangeHandler.statusOf(command);
const isOn = (command: string) => statusOf(command).isOn === true;
const isDisabled = (command: string) => !statusOf(command).isEnabled;

const offeredWhile =
	(holds: (menubar: Menubar) => unknown): Mark =>
	(link, menubar) =>
		setOffered(link, Boolean(holds(menubar)));
const disabledWith =
	(command: string): Mark =>
	(link) =>
		setDisabled(link, isDisabled(command));

const isNotesPaneOpen = ({ _map }: Menubar) => _map!.notesPanel?.isVisible() ?? false;
const isSlideHidden = ({ _map }: Menubar) => app.slidra.isSlideHidden(_map!.getCurrentPartNumber());

/** Actions with a check mark, by their ids. The page reports its own switches as the engine does its commands. */
const checks = new Map<string, (menubar: Menubar) => boolean>([
	...['multipageview', 'comparechanges', 'columnrowhighlight', 'showannotations'].map(checkedByState),
	...['transitiondeck', 'cleanupdeck'].map(checkedByState),
	['showruler', ({ _map }) => _map!.uiManager.isRulerVisible()],
	['showstatusbar', ({ _map }) => _map!.uiManager.isStatusBarVisible()],
	['showresolved', () => isOn('.vyx:ShowResolvedAnnotations')],
	['presentation-in-console', ({ _map }) => _map!.uiManager.shouldShowPresenterConsole()],
	['toggledarktheme', () => window.prefs.getBoolean('darkTheme')],
	['invertbackground', ({ _map }) => !_map!.uiManager.isBackgroundDark()],
	['togglea11ystate', () => window.prefs.getBoolean('accessibilityState')],
	['fullscreen', () => document.fullscreenElement !== null],
	['notespanelbottom', isNotesPaneOpen],
	['notespanelhandout', () => app.slidra.notesMode],
	['notespanelhidden', (menubar) => !isNotesPaneOpen(menubar) && !app.slidra.notesMode],
]);

/** What else actions show. */
const marks = new Map<string, Mark>([
	['fullscreen', (link) => setDisabled(link, Browser.edge)],
	[
		'last-mod',
		(link, { _map }) => {
			const { text } = _map!.lastSaved;
			link.textContent = text ?? '';
			link.hidden = !text;
		},
	],
	['showslide', offeredWhile(isSlideHidden)],
	['hideslide', offeredWhile((menubar) => !isSlideHidden(menubar))],
	['importslides', offeredWhile(() => app.slidra.isSlideImportSupported())],
	['updateslidelinks', offeredWhile(({ _map }) => _map!.slideLinks?.hasLinks())],
	['deletepage', disabledWith('.vyx:DeletePage')],
	['insertpage', disabledWith('.vyx:InsertPage')],
	['duplicatepage', disabledWith('.vyx:DuplicatePage')],
	['overview', disabledWith('.vyx:InsertCanvasSlide')],

	['acceptalltrackedchanges', disabledWith('.vyx:AcceptAllTrackedChanges')],
	['rejectalltrackedchanges', disabledWith('.vyx:RejectAllTrackedChanges')],
	[
		'tablestyles',
		(link, { _map }) => {
			const isSheet = _map!.getDocType() === 'spreadsheet';
			setDisabled(link, isDisabled(isSheet ? '.vyx:RemoveTavloTable' : '.vyx:TableDialog'));
		},
	],
	['remotelink', offeredWhile(({ _map }) => _map!.wopi.EnableRemoteLinkPicker)],
	['remoteaicontent', offeredWhile(({ _map }) => _map!.wopi.EnableRemoteAIContent)],
]);

function checkedByState(id: string): [string, () => boolean] {
	return [id, () => isOn(id)];
}

export const states = {
	_beforeShow(this: Menubar, _event: Event | undefined, menu: Element): void {
		for (const link of this._getMenuItems(menu)) {
			const { type, vyx, id } = link.dataset;
			if (type && !this._map!.isEditMode()) link.hidden = !this._isAllowedInView(link.dataset);
			if (link.dataset.hidewhendisabled) link.hidden = isDisabled(vyx!);
			if (type === 'vyxcommand') this._markCommand(link);
			else if (type === 'action') {
				setDisabled(link, isDisabled(id!));
				if (checks.has(id!)) setChecked(link, this._isChecked(link.dataset));
				marks.get(id!)?.(link, this);
			}
		}
		showSeparators(menu);
	},

	_markCommand(this: Menubar, link: HTMLElement): void {
		const command = link.dataset.vyx!;
		const [name] = command.split('?');
		// Whether there is anything to paste, only the client can know.
		const isPaste = name.startsWith('.vyx:Paste');
		setDisabled(link, (isDisabled(name) && !isPaste) || this._isOnlyForFormulas(name));
		setChecked(link, this._isChecked(link.dataset));
	},

	_isChecked(this: Menubar, { type, id = '', vyx = '', tag = '' }: DescribedEntry): boolean {
		if (type === 'action') return checks.get(id)?.(this) ?? false;
		const [name] = vyx.split('?');
		if (name === '.vyx:LanguageStatus') return isCurrentLanguage(vyx);
		if (name === '.vyx:AssignLayout') return vyx.endsWith(`=${statusOf(name).value}`);
		if (name !== '.vyx:InsertPageHeader' && name !== '.vyx:InsertPageFooter') return isOn(vyx);
		// Their state tells of each page style whether its pages have one.
		return new Map(Object.entries(statusOf(name).value ?? {})).get(tag) === true;
	},

	_isOnlyForFormulas(this: Menubar, command: string): boolean {
		const { appId, context } = this._map!.context;
		return this.options.math.has(command) && appId !== undefined && context !== 'Math';
	},

	/** Whether a view keeps the entry that doesn't edit. */
	_isAllowedInView(this: Menubar, entry: DescribedEntry): boolean {
		const { options } = this;
		const { type, vyx = '', id = '' } = entry;
		if (id === 'insertcomment' && this._map!.getDocType() !== 'drawing' && !app.isCommentEditingAllowed()) {
			return false;
		}
		const [name, allowed, forChanges] =
			type === 'action'
				? [id, options.allowedViewModeActions, options.allowedRedlineManagementModeActions]
				: [vyx.split('?')[0], options.allowedViewModeCommands, options.allowedRedlineManagementModeCommands];
		return (
			Boolean(entry.postmessage) || allowed.has(name) || (this._mayManageChanges() && forChanges.has(name))
		);
	},

	/** The entries that something is done by: not those with a submenu of their own. */
	_getMenuItems(this: Menubar, menu: Element): HTMLElement[] {
		return [...menu.querySelectorAll<HTMLElement>(':scope > li > a:not(.has-submenu)')];
	},
};

/** "German (Germany);de-DE" is the state where the command names "Current_German (Germany)". */
function isCurrentLanguage(command: string): boolean {
	const [language] = String(statusOf('.vyx:LanguageStatus').value ?? '').split(';');
	if (!language) return false;
	return language === '[None]'
		? command.includes('LANGUAGE_NONE')
		: decodeURIComponent(command).includes(`_${language}`);
}

/** A line parts the entries that show: it stands neither at an end nor beside another one. */
function showSeparators(menu: Element): void {
	let line: HTMLElement | undefined;
	let isBehindEntry = false;
	for (const link of menu.querySelectorAll<HTMLElement>(':scope > li > a')) {
		if (link.classList.contains('separator')) {
			link.hidden = true;
			if (isBehindEntry) line ??= link;
		} else if (isShown(link)) {
			if (line) line.hidden = false;
			line = undefined;
			isBehindEntry = true;
		}
	}
}
