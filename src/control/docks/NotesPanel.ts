/** The speaker's notes below a slide; `map.notesPanel`. The engine has the text, and opens the pane when it is ready. */

import { app } from '../../core/app';
import { _ } from '../../core/translate';
import type { EditedText } from '../../map/controls';
import type { DocumentView } from '../../map/DocumentView';
import type { MapEvents } from '../../map/events';
import { panes } from '../../map/view/focusRing';
import { WindowId } from '../../protocol/dialogs/windows';
import { JSDialogBuilder } from '../jsdialog/builder/JSDialogBuilder';
import { JSDialogComponent } from '../jsdialog/component/JSDialogComponent';
import { GetTabStops } from '../jsdialog/focus/focusables';
import { MessageRouter } from '../jsdialog/host/messageRouter';
import { regionOf } from './dockFrame';
import { addMovingEdge } from './movingEdge';
import { notesHeight } from './panes';
import './notesPanel.css';

/** CSS pixels: two lines. */
const NOTES_PANEL_MIN_HEIGHT = 56;
/** Of the slide and its notes together. */
const LARGEST_SHARE = 0.7;

export class NotesPanel extends JSDialogComponent {
	private readonly wrapper = document.getElementById('notespanel-dock-wrapper')!;
	private readonly splitter = document.getElementById('notespanel-splitter')!;
	private readonly column = document.getElementById('document-and-notes')!;

	constructor(map: DocumentView) {
		super(map, 'notespanel', 'notespanel');
		this.createBuilder();
		this.setupContainer();
		this.addSplitter();
		const { signal } = map;
		map.on('notespanel', this.onNotes, this, signal);
		app.events.on('updatepermission', () => map.isEditMode() || this.leaveNotes(), signal);
		this.registerMessageHandlers();
		signal.addEventListener('abort', () => this.unregisterMessageHandlers());
		panes.push(regionOf(this.wrapper, this.container));
		this.refreshState();
		MessageRouter.flushPending('notespanel');
	}

	override createBuilder(): void {
		this.builder = new JSDialogBuilder({
			map: this.map,
			windowId: WindowId.NotesPanel,
			cssClass: 'jsdialog notespanel',
			suffix: 'notespanel',
		});
	}

	override setupContainer(): void {
		this.container = document.getElementById('notespanel-container')!;
		this.wrapper.role = 'region';
		this.wrapper.ariaLabel = _('Notes');
		// Ahead of the text, which would leave the key to the engine.
		this.container.addEventListener('keydown', (event) => this.onKey(event), { capture: true });
	}

	private onKey(event: KeyboardEvent): void {
		const { key, ctrlKey, altKey, metaKey } = event;
		if (key === 'Escape') {
			event.preventDefault();
			event.stopPropagation();
			this.leaveNotes();
		} else if (key.length === 1 && !(ctrlKey || altKey || metaKey) && !this.map.isEditMode()) {
			this.map.uiManager.showViewModeAttention();
		}
	}

	/** What has been typed reaches the engine when the text loses the keyboard. */
	private leaveNotes(): void {
		if (!this.container.contains(document.activeElement)) return;
		this.map.focusDocument();
	}

	private onNotes({ data }: MapEvents['notespanel']): void {
		if (data.action) {
			if (this.isVisible()) this.setVisible(false);
			return;
		}
		const written = this.writtenText;
		this.clear();
		this.builder.setWindowId(data.id);
		this.builder.build(this.container, data.children ?? []);
		this.markContainerContentOwner();
		this.setVisible(true);
		if (!written) return;
		GetTabStops(this.container)[0]?.focus();
		this.map.editedText?.goTo(written.selection);
	}

	/** While somebody writes there. */
	private get writtenText(): EditedText | undefined {
		const { editedText } = this.map;
		return editedText && this.container.contains(editedText.element) ? editedText : undefined;
	}

	private clear(): void {
		this.builder.end();
		this.createBuilder();
		this.container.replaceChildren();
	}

	// --- Open and closed

	isVisible(): boolean {
		return this.wrapper.classList.contains('visible');
	}

	/** Asks the engine to open or close it. */
	setOpen(open: boolean): void {
		this.map.sendVyxCommand(`.vyx:BottomPaneSlidra?BottomPaneSlidra:bool=${open}`);
		if (!open && this.isVisible()) this.setVisible(false);
		// A new view of the server knows nothing of who writes there: the next word would go onto the slide.
		if (open && !app.socket._isPlaceKept) this.writtenText?.enterAgain();
	}

	/** The canvas sees by itself that it has another size. */
	private setVisible(show: boolean): void {
		if (!show) this.leaveNotes();
		this.wrapper.classList.toggle('visible', show);
		this.column.classList.toggle('notes-visible', show);
		if (!show) this.clear();
		this.map.uiManager.setDocTypePref('ShowNotesPanel', show);
		this.refreshState();
	}

	/** Tells again which view of the notes is open. */
	refreshState(): void {
		const isBelow = this.isVisible();
		const { notesMode } = app.slidra;
		const { uiManager } = this.map;
		uiManager.reportToggleState('notespanel', isBelow);
		uiManager.reportToggleState('notespanelbottom', isBelow);
		uiManager.reportToggleState('notespanelhandout', notesMode);
		uiManager.reportToggleState('notespanelhidden', !isBelow && !notesMode);
	}

	// --- The edge that moves

	private addSplitter(): void {
		this.setHeight(notesHeight());
		addMovingEdge(this.splitter, {
			label: _('Height of the notes'),
			moves: 'down',
			isBefore: false,
			size: () => this.wrapper.clientHeight,
			setSize: (height) => this.setHeight(height),
			store: () => this.storeHeight(),
		});
	}

	private setHeight(wanted: number): void {
		const { column, wrapper } = this;
		const height = Math.max(NOTES_PANEL_MIN_HEIGHT, Math.min(wanted, column.clientHeight * LARGEST_SHARE));
		wrapper.style.height = `${height}px`;
	}

	private storeHeight(): void {
		this.map.uiManager.setDocTypePref('NotesPanelHeight', Math.round(this.wrapper.clientHeight));
	}
}
