/** Brings the open document in line with what the user has just chosen to see in the settings. */

import type { DocumentView } from '../../map/DocumentView';
import { PROPERTY_DECK } from './decks';

export function applyViewPreferences(map: DocumentView): void {
	const { uiManager, navigator } = map;
	const wants = (name: string, absent = false) => uiManager.getBooleanDocTypePref(name, absent);
	const isText = map.isText();
	const areCommentsShown = map.stateChangeHandler.statusOf('showannotations').isOn !== false;
	// Sheets begin with their notes in sight whatever was chosen.
	if (map.getDocType() !== 'spreadsheet' && wants('ShowAnnotations', true) !== areCommentsShown) {
		map.showComments(!areCommentsShown);
	}
	if (wants('ShowStatusbar', true) !== uiManager.isStatusBarVisible()) uiManager.toggleStatusBar();
	if (uiManager._rulers && wants('ShowRuler', window.mode.isOVDesktop()) !== uiManager.isRulerVisible()) {
		uiManager.toggleRuler();
	}
	if (isText) toggleTowards(map, '.vyx:ControlCodes', wants('ShowFormattingMarks'));
	toggleTowards(map, '.vyx:SpellOnline', wants('spellOnline', map.getDocType() !== 'spreadsheet'));
	if (!window.mode.isDesktop() || window.mode.isInteractivePreview()) return;
	if (navigator && isText) map.sendVyxCommand(`.vyx:Navigator?Navigator:bool=${wants('ShowNavigator')}`);
	else if (wants('ShowNavigator', true)) navigator?.requestShow();
	else navigator?.closePanel();
	followSidebar(map);
}

/** Nothing is known of a command before its first state. */
function toggleTowards(map: DocumentView, command: string, wanted: boolean): void {
	if (map.stateChangeHandler.statusOf(command).isOn === !wanted) map.sendVyxCommand(command);
}

/** The command of a deck opens it, and closes it where it shows. */
function followSidebar(map: DocumentView): void {
	const { sidebar, uiManager } = map;
	if (!sidebar) return;
	const isVisible = sidebar.isVisible();
	if (!uiManager.getBooleanDocTypePref('ShowSidebar', true)) {
		if (isVisible) map.sendVyxCommand('.vyx:SidebarHide');
		return;
	}
	const deck = preferredSidebarDeck(map);
	if (!isVisible || sidebar.deckState.activeDeckId !== deck) map.sendVyxCommand(sidebar.commandForDeck(deck));
}

function preferredSidebarDeck(map: DocumentView): string {
	const isPresentation = map.getDocType() === 'presentation';
	const others = isPresentation
		? ['SdCustomAnimationDeck', 'SdMasterPagesDeck']
		: ['StyleListDeck', 'A11yCheckDeck'];
	return others.find((deck) => map.uiManager.getBooleanDocTypePref(deck)) ?? PROPERTY_DECK;
}
