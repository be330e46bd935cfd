/** Which panes open with the document, and what else the user has chosen to see of it. */

import { loadPart } from '../../app/loadPart';
import { app } from '../../core/app';
import type { CommandStatus } from '../../map/handler/StateChanges';
import type { UIManager } from '../shell/UIManager';
import { commandOfDeck, otherDecksOf, PROPERTY_DECK } from './decks';

export const panes = {
	/** Their room is there from the start, or the document would have to move for them. */
	reservePanesForLoad(this: UIManager): void {
		const reserve = (id: string) => document.getElementById(id)?.classList.add('visible');
		if (this.sidebarOpensOnLoad()) reserve('sidebar-dock-wrapper');
		if (this.navigatorOpensOnLoad()) reserve('navigation-sidebar');
		if (!this.notesOpenOnLoad()) return;
		document.getElementById('notespanel-dock-wrapper')!.style.height = `${notesHeight()}px`;
		reserve('notespanel-dock-wrapper');
	},

	/** On a page of their own they need no pane. */
	notesOpenOnLoad(this: UIManager): boolean {
		const isWritten = window.mode.isDesktop() && (app.map._permission ?? app.file.permission) === 'edit';
		const hasPane = app.map.getDocType() === 'presentation' && !app.slidra.notesMode;
		return isWritten && hasPane && this.getBooleanDocTypePref('ShowNotesPanel', true);
	},

	/** Who reads has use for it too. Texts are read without it, slides are gone through by their list. */
	navigatorOpensOnLoad(this: UIManager): boolean {
		const { mode } = window;
		const hasSlides = app.map.isPresentationOrDrawing();
		const hasNavigator = hasSlides ? !mode.isSmallScreenDevice() : mode.isDesktop() && app.map.isText();
		if (!hasNavigator || mode.isInteractivePreview() || !roomForPanes.matches) return false;
		return this.getBooleanDocTypePref('ShowNavigator', hasSlides);
	},

	/** Who only reads has no use for it, and a narrow page no room. */
	sidebarOpensOnLoad(this: UIManager): boolean {
		const { mode } = window;
		if (!mode.isDesktop() || mode.isInteractivePreview() || app.file.disableSidebar) return false;
		if ((app.map._permission ?? app.file.permission) !== 'edit' || !roomForPanes.matches) return false;
		const hasDeck = this.getBooleanDocTypePref(PROPERTY_DECK, true) || this.storedSidebarDeckCommand() !== '';
		return hasDeck && this.getBooleanDocTypePref('ShowSidebar', true);
	},

	/** Empty when it is the usual one. */
	storedSidebarDeckCommand(this: UIManager): string {
		const deck = otherDecksOf(app.map).find((id) => this.getBooleanDocTypePref(id));
		return deck ? commandOfDeck(deck) : '';
	},

	/** Before any comment comes, whose list asks for it. */
	initializeComments(this: UIManager): void {
		this.reportToggleState('showannotations', this.getBooleanDocTypePref('ShowAnnotations', true));
	},

	/** The engine begins as the user left it, but for apps that learn of that too late. */
	initializeFormattingMarks(this: UIManager): void {
		const wanted = this.getBooleanDocTypePref(MARKS);
		let isFirst = true;
		const onState = ({ isOn = false }: CommandStatus) => {
			if (isFirst && isOn !== wanted) app.map.sendVyxCommand('.vyx:ControlCodes');
			else this.setDocTypePref(MARKS, isOn, false);
			isFirst = false;
		};
		app.map.stateChangeHandler.follow('.vyx:ControlCodes', onState, this.signal);
	},

	/** For each new view the engine begins by showing them. */
	initializeResolvedComments(this: UIManager): void {
		const hide = () => {
			if (!this.getBooleanDocTypePref('ShowResolved', true)) {
				app.map.sendVyxCommand('.vyx:ShowResolvedAnnotations');
			}
		};
		app.map.on('viewreplaced', hide, this.signal);
		hide();
	},

	/** The engine's new view begins with them as the engine likes, and not as the user has put them. */
	keepOwnSwitches(this: UIManager): void {
		const { map } = app;
		const wanted = new Map<string, boolean | undefined>();
		for (const command of ownSwitches) {
			map.stateChangeHandler.follow(
				command,
				({ isOn }) => {
					const before = wanted.get(command);
					wanted.delete(command);
					if (before === !isOn) map.sendVyxCommand(command);
				},
				this.signal,
			);
		}
		const keep = () => {
			for (const command of ownSwitches) wanted.set(command, map.stateChangeHandler.statusOf(command).isOn);
		};
		map.on('viewreplaced', keep, this.signal);
	},

	/** The user has chosen anew what to see in this type of document. */
	applyViewPreferences(this: UIManager): void {
		loadPart(() => import('./viewPreferences'))
			.then(({ applyViewPreferences }) => applyViewPreferences(app.map))
			.catch(app.console.error);
	},
};

const MARKS = 'ShowFormattingMarks';
/** Each view of the engine has its own, and nobody else sees them. */
const ownSwitches = [
	'.vyx:ControlCodes',
	'.vyx:SpellOnline',
	'.vyx:SwitchControlDesignMode',
	'.vyx:ToggleFormula',
	'.vyx:ToggleSheetGrid',
];

/** CSS pixels, as people have left it. */
export function notesHeight(): number {
	const stored = app.map.uiManager.getDocTypePref('NotesPanelHeight', '');
	return Number.parseInt(stored, 10) || NOTES_PANEL_DEFAULT_HEIGHT;
}

const NOTES_PANEL_DEFAULT_HEIGHT = 76;

/** On a narrower page, panes lie over the document. */
export const roomForPanes = matchMedia('(width >= 900px)');
