/**
 * Has the engine open its panes as the user left them: with the document, and whenever there is use and room for them
 * again.
 */

import { app } from '../../core/app';
import type { DocumentView } from '../../map/DocumentView';
import { roomForPanes } from './panes';

export class LatePanes {
	private areNotesOpened = false;
	/** People have opened something else in the sidebar's place. */
	private isDockTaken = false;

	constructor(private readonly map: DocumentView) {
		const { signal } = map;
		app.events.on('updatepermission', () => this.followUse(), signal);
		roomForPanes.addEventListener('change', () => this.followUse(), { signal });
		map.on(
			'dockcontent',
			({ wrapper, jsontype }) => {
				if (wrapper === map.sidebar!.wrapper) this.isDockTaken = jsontype !== null && jsontype !== 'sidebar';
			},
			signal,
		);
		// The server's new view has nothing open.
		map.on('viewreplaced', this.initializeLateComponents, this, signal);
		this.initializeLateComponents();
	}

	private initializeLateComponents(): void {
		const { navigator, uiManager } = this.map;
		this.initializeSidebar();
		uiManager.documentReadyForAI = true;
		uiManager.initializeAIAssistant();
		this.areNotesOpened = false;
		this.initializeNotesPanel();
		if (!navigator) return;
		if (app.showNavigator || uiManager.navigatorOpensOnLoad()) navigator.requestShow();
		if (this.map.isText()) this.map.sendVyxCommand('.vyx:QuickFind?QuickFind:bool=true');
	}

	private followUse(): void {
		this.initializeNotesPanel();
		const isOpen = this.map.sidebar!.isVisible();
		if (!isOpen || !this.map.uiManager.sidebarOpensOnLoad()) this.initializeSidebar();
	}

	/** Who begins by reading has them with the first switch to editing, and after that as they like. */
	private initializeNotesPanel(): void {
		const { notesPanel, uiManager } = this.map;
		if (this.areNotesOpened || !notesPanel || !uiManager.notesOpenOnLoad()) return;
		this.areNotesOpened = true;
		notesPanel.setOpen(true);
	}

	private initializeSidebar(): void {
		const { map } = this;
		const sidebar = map.sidebar!;
		if (!map.uiManager.sidebarOpensOnLoad()) {
			sidebar.closeForNow();
			return;
		}
		if (this.isDockTaken) return;
		map.sendVyxCommand('.vyx:SidebarShow');
		const deck = map.uiManager.storedSidebarDeckCommand();
		if (!deck) return;
		map.sendVyxCommand(deck);
		sidebar.setupTargetDeck(deck);
	}
}
