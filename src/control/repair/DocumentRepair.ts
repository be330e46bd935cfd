/**
 * Lists what everybody has done to the document, and takes it back to the end of one of these steps, or forth again.
 * Loaded when somebody asks for it.
 */

import { app } from '../../core/app';
import { _ } from '../../core/translate';
import type { TreeViewJSON } from '../../protocol/dialogs/trees';
import type { WidgetJSON } from '../../protocol/dialogs/widgets';
import {
	FIRST_STEP,
	type RepairStep,
	type RepairSteps,
	repairCommand,
	repairTo,
} from '../../protocol/repair';
import { Control } from '../Control';
import { generateModalId, selectInModal } from '../jsdialog/host/localModals';
import { DISMISSED } from '../modals/modals';

const ID = 'document-repair';
const LIST = `${ID}-list`;
const GO = `${ID}-go`;
const CLOSE = `${ID}-close`;

export class DocumentRepair extends Control {
	private steps: RepairStep[] = [];
	private selected = 0;

	override onAdd(): void {}

	isVisible(): boolean {
		return this._map !== undefined;
	}

	/** The document as it is now is the end of the newest step that hasn't been taken back. */
	fillActions({ steps }: RepairSteps): void {
		const opened = { step: FIRST_STEP, label: _('Document opened'), user: '', dateTime: '', undone: false };
		this.steps = Array.isArray(steps) ? [...steps, opened] : [opened];
		this.selected = this.steps.findIndex(({ undone }) => !undone);
	}

	show(): void {
		const { uiManager } = app.map;
		const hint = _(
			'The document goes back to how it was after the step that you choose. You can return to later steps.',
		);
		const buttons: WidgetJSON = {
			id: '',
			type: 'buttonbox',
			layoutstyle: 'end',
			children: [
				{ id: CLOSE, type: 'pushbutton', text: _('Cancel') },
				{ id: GO, type: 'pushbutton', text: _('Go to This Step'), has_default: true },
			],
		};
		const widgets = [{ id: `${ID}-hint`, type: 'fixedtext', text: hint }, this.describeList(), buttons];
		const go = () => {
			app.map.sendVyxCommand(repairCommand, repairTo(this.steps[this.selected].step));
			uiManager.closeModal(generateModalId(ID));
			this.remove();
		};
		const end = () => this.remove();
		uiManager.showModal(
			uiManager._modalDialogJSON(ID, _('Repair'), true, widgets, LIST),
			[
				{ id: LIST, type: 'select', func: (_type, _event, _list, row) => this.select(Number(row)) },
				{ id: LIST, type: 'activate', func: go },
				{ id: GO, func: go },
				{ id: CLOSE, func: end },
				{ id: DISMISSED, func: end },
			],
			CLOSE,
		);
	}

	private select(row: number): void {
		this.selected = row;
		selectInModal(ID, LIST, row);
	}

	private describeList(): TreeViewJSON {
		return {
			id: LIST,
			type: 'treelistbox',
			aria: { label: _('Steps') },
			heightRows: 10,
			headers: [_('Step'), _('By'), _('Time')].map((text) => ({ text, sortable: false })),
			entries: this.steps.map(({ label, user, dateTime, undone }, row) => ({
				row,
				columns: [
					{ text: undone ? _('%1 (taken back)').replace('%1', () => label) : label },
					{ text: user },
					{ text: dateTime && new Date(dateTime).toLocaleTimeString(String.locale, { timeStyle: 'short' }) },
				],
				selected: row === this.selected,
			})),
		};
	}
}

// What `src/publish.ts` offers to extensions and the console; this comes later.
Object.assign(window.K.Control, { DocumentRepair });
Object.assign(window.K.control, { documentRepair: () => new DocumentRepair() });
