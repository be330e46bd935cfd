/**
 * Builds what stands around the document and speaks to the user; `map.uiManager`. Each matter has its file here. The
 * bars themselves are loaded behind the first picture (pageControls.ts).
 */

import { app } from '../../core/app';
import { addTopics, joinTopics } from '../../core/joinTopics';
import { _ } from '../../core/translate';
import type { DocumentView } from '../../map/DocumentView';
import type { HostProperties } from '../../protocol/session';
import type { HostButton } from '../../protocol/windowMessages/hostMessages';
import { Control } from '../Control';
import { panes } from '../docks/panes';
import type { DocumentNameInput } from '../header/DocumentNameInput';
import type { PermissionViewMode } from '../header/PermissionViewMode';
import { modalKinds } from '../modals/modalKinds';
import { modals } from '../modals/modals';
import type { NotebookbarBase } from '../notebookbar/NotebookbarBase';
import { BusyPopup } from '../notices/BusyPopup';
import { notices } from '../notices/notices';
import { Snackbars } from '../notices/Snackbars';
import type { MobileWizard } from '../phone/wizard/MobileWizard';
import type { Rulers } from '../rulers/Rulers';
import { DocumentTooltip } from '../tooltips/DocumentTooltip';
import { assistant } from './assistant';
import { bars } from './bars';
import type { CommandBars } from './CommandBars';
import { documentTypePreferences, firstToggles } from './documentTypePreferences';
import { hostButtons } from './hostButtons';
import { modes } from './modes';
import { startUp } from './startUp';
import { theme } from './theme';

const topics = joinTopics(
	startUp,
	modes,
	theme,
	bars,
	panes,
	hostButtons,
	assistant,
	documentTypePreferences,
	notices,
	modals,
	modalKinds,
);
type Topics = typeof topics;

export interface UIManager extends Topics {}

export class UIManager extends Control {
	static {
		addTopics(UIManager, topics);
	}

	// --- What the host wants (hostButtons.ts): ids of buttons and menu entries, engine commands, tabs
	readonly customButtons: HostButton[] = [];
	readonly contextualButtons: HostButton[] = [];
	readonly hiddenButtons = new Set<string>();
	readonly disabledButtons = new Set<string>();
	readonly hiddenMenuItems = new Set<string>();
	readonly hiddenCommands = new Set<string>();
	readonly hiddenTabs = new Set<string>();

	// --- Bars (modes.ts, bars.ts)
	/** Once the page's controls are loaded; never on phones. */
	notebookbar?: NotebookbarBase;
	commandBars?: CommandBars;
	_menubarShouldBeHidden = false;
	_menubarHiddenByUser = false;
	_rulers?: Rulers;

	// --- The assistant (assistant.ts)
	documentReadyForAI = false;
	aiInitialStateApplied = false;

	permissionViewMode?: PermissionViewMode;
	documentNameInput?: DocumentNameInput;
	mobileWizard?: MobileWizard;

	// --- Light and dark (theme.ts): whether the engine knows the page and the document's ground as dark
	themeSentToCore?: boolean;
	backgroundSentToCore?: boolean;
	/** The host's theme has been stored for the user. */
	integratorThemeReconciled = false;

	// --- Notices (notices/notices.ts)
	/** The page takes no input, between the map events "blockUI" and "unblockUI". */
	blockedUI = false;
	_blockNotice?: HTMLDialogElement;
	_blockMessage = '';
	_isLegacyScriptKnown = false;
	readonly _busyPopup = new BusyPopup();
	readonly _snackbars = new Snackbars();
	readonly _documentTooltip = new DocumentTooltip();

	override onAdd(map: DocumentView): void {
		const { signal } = this;
		for (const [name, isOn] of Object.entries(firstToggles))
			map.stateChangeHandler.setItemValue(name, String(isOn));
		map.on('blockUI', this.blockUI, this, signal);
		map.on('unblockUI', this.unblockUI, this, signal);
		map.on('infobar', this.showInfoBar, this, signal);
		map.on('legacyvyxapinotice', this.showLegacyVyxApiSnackbarOnce, this, signal);
		map.on('changeuimode', this.onChangeUIMode, this, signal);
		map.on('wopiprops', this._showDocumentName, this, signal);
		const onReading = () =>
			this.reportToggleState('togglea11ystate', window.prefs.getBoolean('accessibilityState'));
		map.on('a11ystatechanged', onReading, signal);
		// The page came with its English name.
		document.querySelector('.main-nav')!.ariaLabel = _('Main');
		document.body.dataset.userinterfacemode = this.getCurrentMode();
		this._makeSpaceForNotebookbar();
		app.events.on('updatepermission', () => this._makeSpaceForNotebookbar(), signal);
		this._followThemeChoices();
		window.addEventListener('browsersettingchanged', () => this._followStoredMode(), { signal });
	}

	private _showDocumentName({ BaseFileName }: HostProperties): void {
		if (!BaseFileName) return;
		document.title = BaseFileName;
		const name = document.getElementById('document-name');
		if (name) name.textContent = BaseFileName;
	}
}
