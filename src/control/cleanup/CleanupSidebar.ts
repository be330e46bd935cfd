/**
 * The panel that finds what makes a presentation large, in the dock of the engine's sidebar. The engine scans, measures and
 * mends; the panel asks, shows it, and gives up on a run that has gone quiet.
 */

import { app } from '../../core/app';
import { _ } from '../../core/translate';
import type { DocumentView } from '../../map/DocumentView';
import type { MapEvents } from '../../map/events';
import { WindowId } from '../../protocol/dialogs/windows';
import { vyx } from '../../protocol/input';
import {
	CLEANUP,
	type CleanupCategory,
	type CleanupEvent,
	type CleanupOptions,
	type CleanupRequest,
	type CleanupRow,
	type CleanupRowPatch,
	type CleanupTotal,
	cleanupCategories,
} from '../../protocol/slides/cleanup';
import { SidebarBase } from '../docks/SidebarBase';
import { CleanupView } from './CleanupView';

/** Milliseconds. An engine that works says much more often how far it is. */
const CLEANUP_SILENCE_TIMEOUT = 30_000;

/**
 * Picks the one member of the event union that carries the given name, so a handler can
 * destructure just the fields of its own event.
 */
type EventOf<Name extends CleanupEvent['event']> = Extract<CleanupEvent, { event: Name }>;

/**
 * Requests go out numbered through sendRequest, and answers come back as 'commandresult' events
 * through onCommandResult, which drops what belongs to another run and hands the rest to take. The
 * handlers change the state here and then call the view, which reads it back from this object. A
 * run lasts from begin, or from a list with a status other than idle, until endRun or an idle
 * list.
 */
export class CleanupSidebar extends SidebarBase {
	private isOpen = false;
	private view?: CleanupView;
	/** For the next scan. */
	readonly chosen: CleanupOptions = { resolution: 150, quality: 80, forPublication: false };

	// --- The list that is shown
	private run = 0;
	/**
	 * Keyed by id. A Map keeps insertion order, so rowsOf gives the rows in the order of the list.
	 */
	private rows = new Map<number, CleanupRow>();
	/** Done with, until the next list comes. */
	readonly gone = new Set<number>();
	/**
	 * Lets the view tell a category without findings from one that was not looked at.
	 */
	scanned = new Set<CleanupCategory>();
	savedBytes = 0;
	estimatedBytes = 0;
	documentBytes = 0;

	// --- What the engine is at
	isReadOnly = false;
	/**
	 * While this is true, begin refuses another run and each event that is heard restarts the
	 * silence timer.
	 */
	isBusy = false;
	status = '';
	progress = { done: 0, total: 0 };
	notice = '';
	/**
	 * Never set back, not even by forgetList, because isOfGivenUpRun compares request numbers and
	 * needs them to rise.
	 */
	private nextRequestId = 0;
	/**
	 * A reply names only its request number, so the action is looked up here and then forgotten.
	 */
	private readonly actions = new Map<number, CleanupRequest['action']>();
	/** Up to this one, requests belong to a run that was given up. */
	private lastGivenUp = 0;
	private silenceTimer?: number;

	constructor(map: DocumentView) {
		super(map, 'cleanup', WindowId.Notebookbar, 'sidebar');
		const { signal } = map;
		map.on('commandresult', this.onCommandResult, this, signal);
		map.on('docloaded', ({ status }) => status || this.giveUpQuietRun(), signal);
		map.on('statusindicator', ({ statusType }) => statusType === 'reconnected' && this.onLineBack(), signal);
		// Content of another type in the same wrapper has taken this panel's place, which counts
		// as closing it.
		map.on('dockcontent', ({ wrapper, jsontype }) => {
			if (wrapper === this.wrapper && jsontype !== this.allowedJsonType) this.onHidden();
		});
		app.events.on('updatepermission', () => this.onPermissionChanged(), signal);
	}

	// --- Coming and going

	toggle(): void {
		if (this.isOpen) {
			this.closeSidebar();
			return;
		}
		const { map } = this;
		if (map.sidebar?.isVisible()) map.sendVyxCommand('.vyx:SidebarHide');
		map.sidebar?.setupTargetDeck(null);
		this.isReadOnly = !map.isEditMode();
		this.view = new CleanupView(this);
		this.placeContent(this.view.element, _('Clean Up'));
		this.showSidebar();
		this.isOpen = true;
		map.uiManager.reportToggleState('cleanupdeck', true);
		this.view.drawFindings();
		// Without the right to edit, nothing is asked and the view shows only its message.
		if (!this.isReadOnly) this.sendRequest('list');
	}

	private onHidden(): void {
		if (!this.isOpen) return;
		// Sent before the state is cleared. Once isOpen is false, onCommandResult ignores whatever
		// still comes in.
		if (!this.isReadOnly) this.sendRequest('release');
		this.isOpen = false;
		this.forgetList();
		this.endRun();
		this.map.uiManager.reportToggleState('cleanupdeck', false);
	}

	private onPermissionChanged(): void {
		const isReadOnly = !this.map.isEditMode();
		// The event can fire without the edit mode having changed, and then the list has to stay
		// as it is.
		if (!this.isOpen || isReadOnly === this.isReadOnly) return;
		if (isReadOnly) this.sendRequest('release');
		this.isReadOnly = isReadOnly;
		this.forgetList();
		this.endRun();
		if (!isReadOnly) this.sendRequest('list');
	}

	private forgetList(): void {
		// Run 0 stands for having no list. Events of the former run no longer match it and are
		// dropped until a list brings a new number.
		this.run = this.savedBytes = this.estimatedBytes = this.documentBytes = this.lastGivenUp = 0;
		this.rows.clear();
		this.gone.clear();
		this.scanned.clear();
		this.actions.clear();
		this.view?.drawFindings();
	}

	// --- What people press

	scan(): void {
		this.savedBytes = 0;
		this.begin('scanning', 'scan', { options: { ...this.chosen } });
	}

	fix(row: number): void {
		// Row ids come with a list, so the run of that list goes along with the row.
		this.begin('cleaning', 'fix', { run: this.run, row });
	}

	fixAll(): void {
		this.begin('cleaning', 'fixAll', { run: this.run });
	}

	stop(): void {
		// The panel stays busy after this. The engine's next events end the run, or else the
		// silence timer does.
		this.sendRequest('stop');
		this.watchForSilence();
	}

	goTo(row: number): void {
		this.sendRequest('goTo', { run: this.run, row });
	}

	private begin(status: string, action: CleanupRequest['action'], fields: Partial<CleanupRequest>): void {
		// One run at a time. The view disables the findings during a run, but this check is what
		// keeps a second request from being sent.
		if (this.isBusy || this.isReadOnly) return;
		this.isBusy = true;
		this.status = status;
		this.progress = { done: 0, total: 0 };
		this.notice = '';
		this.sendRequest(action, fields);
		this.watchForSilence();
		// An update is enough, since the findings have not changed yet. The view moves the focus
		// to the stop button if it was on something now disabled.
		this.view?.update();
	}

	/**
	 * Gives the request the next number, starting at 1, and returns it so that watchForSilence can
	 * remember which stop ended a run.
	 */
	private sendRequest(action: CleanupRequest['action'], fields: Partial<CleanupRequest> = {}): number {
		const request = ++this.nextRequestId;
		this.actions.set(request, action);
		const value = JSON.stringify({ request, action, ...fields });
		app.socket.sendMessage(
			vyx.write({ command: CLEANUP, arguments: { DataJson: { type: 'string', value } } }),
		);
		return request;
	}

	// --- What the engine says

	private onCommandResult({ commandName, result }: MapEvents['commandresult']): void {
		const event = commandName === CLEANUP && this.isOpen && readEvent(result);
		if (!event) return;
		try {
			// An event with unexpected contents may throw while it is applied. Catching that here
			// still lets the timer below be restarted.
			if (!this.isOfGivenUpRun(event) && !this.isOfOtherList(event)) this.take(event);
		} catch (error) {
			app.console.warn(`cleanup: the panel could not apply an event: ${(error as Error).message}`);
		}
		// Events that were dropped also count as a sign of life and start the 30 seconds again.
		if (this.isBusy) this.watchForSilence();
	}

	/** Answers come in the order of the requests. */
	private isOfGivenUpRun(event: CleanupEvent): boolean {
		if (!this.lastGivenUp) return false;
		if (event.event === 'reply') {
			// With stop as request 3 and the list after it as request 4, the reply to 3 keeps the
			// mark and the reply to 4 lifts it. Other events in between are dropped, except a
			// list.
			if (event.request > this.lastGivenUp) this.lastGivenUp = 0;
			return false;
		}
		return event.event !== 'list';
	}

	private isOfOtherList(event: CleanupEvent): boolean {
		// A reply is matched by its request number and a list sets the run itself, so neither is
		// compared.
		return event.event !== 'reply' && event.event !== 'list' && event.run !== this.run;
	}

	private take(event: CleanupEvent): void {
		switch (event.event) {
			case 'reply':
				this.onReply(event);
				break;
			case 'list':
				this.onList(event);
				break;
			case 'progress':
				// Any phase other than these two is shown as measuring.
				this.status = ['preparing', 'cleaning'].includes(event.phase) ? event.phase : 'measuring';
				// Missing or unreadable counts become 0, and a total of 0 makes the view show a
				// bar without a value.
				this.progress = { done: Number(event.done) || 0, total: Number(event.total) || 0 };
				this.view?.update();
				break;
			case 'measured':
				this.patchRows(event.rows);
				this.remove(event.dropped);
				this.takeTotal(event.total);
				this.view?.drawFindings();
				break;
			case 'finished':
				this.patchRows(event.rows);
				this.takeTotal(event.total);
				this.endRun();
				break;
			case 'fixed':
				this.onFixed(event);
		}
	}

	/**
	 * Success needs nothing more here, because results arrive as events of their own. A refusal
	 * ends the run only if the request had started one, so a failed goTo leaves a running scan
	 * alone.
	 */
	private onReply({ request, ok, reason }: EventOf<'reply'>): void {
		const action = this.actions.get(request);
		this.actions.delete(request);
		if (ok !== false) return;
		if (reason === 'readOnly') this.isReadOnly = true;
		if (action === 'scan' || action === 'fix' || action === 'fixAll') this.endRun();
		// The list on the screen no longer fits the document, so a fresh one is fetched.
		if (reason === 'stale' || reason === 'gone') this.sendRequest('list');
		this.view?.update();
	}

	private onList({ run, reason, options, scanned, measured, total, rows, status }: EventOf<'list'>): void {
		this.notice = '';
		this.run = run;
		// A list that follows a fix keeps the saved figure, so people still see what the fix
		// gained.
		if (reason !== 'fix') this.savedBytes = 0;
		if (reason === 'request' && run && options) Object.assign(this.chosen, options);
		// The engine's own account comes first, then what its options imply, then the options
		// chosen here. Without a run nothing counts as scanned.
		this.scanned = new Set(run ? (scanned ?? checksOf(options ?? this.chosen)) : []);
		this.takeTotal(total);
		this.gone.clear();
		const whole = listOf<CleanupRow>(rows).filter(isCleanupRow);
		// Null entries are left out on both sides, so only rows with bad fields lead to the
		// warning.
		if (whole.length < listOf(rows).length) {
			app.console.warn('cleanup: dropping a row the panel cannot read');
		}
		this.rows = new Map(whole.map((row) => [row.id, row]));
		this.status = status === 'idle' ? '' : (status ?? '');
		this.isBusy = this.status !== '';
		this.progress = { done: measured?.done ?? 0, total: measured?.total ?? 0 };
		this.view?.drawFindings();
	}

	private onFixed({ cancelled, rescan, removed, rows, total }: EventOf<'fixed'>): void {
		if (!cancelled) {
			// When a new scan follows, the rows stay in place marked as gone until onList replaces
			// them. Otherwise they are removed at once.
			if (rescan) for (const id of listOf<number>(removed)) this.gone.add(id);
			else this.remove(removed);
			this.patchRows(rows);
			this.takeTotal(total);
		}
		// Else the engine scans again by itself.
		if (cancelled || !rescan) this.endRun();
		else this.view?.drawFindings();
	}

	/**
	 * Only figures that are present overwrite the old ones. A total of { saved: 2048 } leaves the
	 * estimate and the document size as they were.
	 */
	private takeTotal({ estimated, saved, documentBytes }: CleanupTotal = {}): void {
		if (typeof estimated === 'number') this.estimatedBytes = estimated;
		if (typeof saved === 'number') this.savedBytes = saved;
		if (typeof documentBytes === 'number') this.documentBytes = documentBytes;
	}

	private patchRows(patches?: CleanupRowPatch[]): void {
		for (const { id, saving, imageNumber } of listOf<CleanupRowPatch>(patches)) {
			const row = this.rows.get(id);
			if (!row) continue;
			// A saving of 0 is taken over, while a missing one keeps the former value.
			row.saving = saving ?? row.saving;
			row.imageNumber = imageNumber ?? row.imageNumber;
		}
	}

	private remove(ids?: number[]): void {
		for (const id of listOf<number>(ids)) this.rows.delete(id);
	}

	private endRun(): void {
		// The notice is left alone, so giveUpQuietRun can set it before the redraw here.
		app.timerRegistry.clearTimeout(this.silenceTimer);
		this.isBusy = false;
		this.status = '';
		this.view?.drawFindings();
	}

	// --- For who shows it

	get hasList(): boolean {
		return this.run > 0;
	}

	rowsOf(category: CleanupCategory): CleanupRow[] {
		return [...this.rows.values()].filter((row) => row.category === category);
	}

	/** As they stand on the screen. */
	get fixableRows(): CleanupRow[] {
		// The view takes the row after a fixed one from this order to decide where the focus goes
		// next.
		return cleanupCategories.flatMap((category) => this.rowsOf(category)).filter(({ canFix }) => canFix);
	}

	get fixableCount(): number {
		return this.fixableRows.length;
	}

	// --- An engine that says nothing more

	private watchForSilence(): void {
		app.timerRegistry.clearTimeout(this.silenceTimer);
		const giveUp = () => {
			// An idle list ends a run without clearing the timer, so it may fire with nothing left
			// to give up.
			if (!this.isBusy) return;
			// The stop has to go out before the list. Its number becomes the mark, and only the
			// reply to a later request lifts it.
			this.lastGivenUp = this.sendRequest('stop');
			this.giveUpQuietRun();
			this.sendRequest('list');
		};
		this.silenceTimer = app.timerRegistry.setTimeout('cleanupsilence', giveUp, CLEANUP_SILENCE_TIMEOUT);
	}

	private giveUpQuietRun(): void {
		if (!this.isOpen || !this.isBusy) return;
		this.notice = _('The cleanup did not answer. Please try again.');
		this.endRun();
	}

	/** What was on its way went with the connection. */
	private onLineBack(): void {
		this.giveUpQuietRun();
		if (this.isOpen && !this.isReadOnly) this.sendRequest('list');
	}
}

/** Some engines write it as text. */
function readEvent(result: unknown): CleanupEvent | undefined {
	try {
		const event = typeof result === 'string' ? JSON.parse(result) : result;
		// The optional access also covers a result of null.
		return event?.event ? event : undefined;
	} catch {
		return undefined;
	}
}

/**
 * Anything but an array counts as empty, and nulls are taken out so that callers can destructure
 * the entries. The type of the entries is not checked.
 */
function listOf<Entry>(list: unknown): Entry[] {
	return Array.isArray(list) ? list.filter((entry) => entry !== null) : [];
}

function isCleanupRow(row: CleanupRow): boolean {
	const { id, category, slide, imageNumber, currentBytes, saving } = row;
	// Number.isFinite converts nothing, so a missing field or an id such as 'bad' fails.
	const isWhole = [id, slide, imageNumber, currentBytes, saving].every(Number.isFinite);
	return isWhole && cleanupCategories.includes(category);
}

/**
 * Resolution 150 without publication gives image, croppedImage, hiddenSlide and unusedMaster.
 * Resolution 0 leaves out the first two.
 */
function checksOf({ resolution, forPublication }: CleanupOptions): CleanupCategory[] {
	return [
		...(resolution ? (['image', 'croppedImage'] as const) : []),
		...(['hiddenSlide', 'unusedMaster'] as const),
		...(forPublication ? (['notes', 'embeddedObject'] as const) : []),
	];
}
