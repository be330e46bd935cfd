/**
 * Lists what everybody has done to the document, and takes it back to the end of one of these steps, or forth again.
 * Loaded when somebody asks for it.
 */

import { app } from '../../core/app';
import { _ } from '../../core/translate';
import {
	FIRST_STEP,
	type RepairStep,
	type RepairSteps,
	repairCommand,
	repairTo,
} from '../../protocol/repair';
import { ListDialog } from '../modals/ListDialog';

export class DocumentRepair extends ListDialog<RepairStep> {
	protected override readonly id = 'document-repair';

	/** The document as it is now is the end of the newest step that hasn't been taken back. */
	fillActions({ steps }: RepairSteps): void {
		const opened = { step: FIRST_STEP, label: _('Document opened'), user: '', dateTime: '', undone: false };
		this.rows = Array.isArray(steps) ? [...steps, opened] : [opened];
		this.selected = this.rows.findIndex(({ undone }) => !undone);
	}

	show(): void {
		const hint = _(
			'The document goes back to how it was after the step that you choose. You can return to later steps.',
		);
		this.showList({
			title: _('Repair'),
			above: [{ id: `${this.id}-hint`, type: 'fixedtext', text: hint }],
			label: _('Steps'),
			headers: [_('Step'), _('By'), _('Time')],
			textsOf: ({ label, user, dateTime, undone }) => [
				undone ? _('%1 (taken back)').replace('%1', () => label) : label,
				user,
				dateTime && new Date(dateTime).toLocaleTimeString(String.locale, { timeStyle: 'short' }),
			],
			heightRows: 10,
			takeText: _('Go to This Step'),
			leaveText: _('Cancel'),
		});
	}

	protected override take({ step }: RepairStep): void {
		app.map.sendVyxCommand(repairCommand, repairTo(step));
	}
}

// What `src/publish.ts` offers to extensions and the console; this comes later.
Object.assign(window.K.Control, { DocumentRepair });
Object.assign(window.K.control, { documentRepair: () => new DocumentRepair() });
