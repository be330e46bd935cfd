/**
 * Whether this view reviews: it edits a text while the engine records what changes. The user's pick, the permission
 * and the engine's report come in any order, and recording is everybody's: others switch it on and off too.
 */

import type { DocumentView } from '../../map/DocumentView';

export type ReviewModeState =
	/** The engine hasn't said yet whether it records. */
	| 'Unknown'
	| 'Off'
	/** Picked by somebody who reads; the permission to edit is on its way. */
	| 'Requested'
	/** The engine has been asked to record. */
	| 'Starting'
	| 'On';

type Trigger = 'User' | 'Permission' | 'CoreState';

const TRACK_CHANGES = '.vyx:TrackChanges';
/** Without an argument it only ever switches on. */
const reviewRecordingCommand = '.vyx:TrackChangesInThisView';
const reviewStopCommand = `${TRACK_CHANGES}?TrackChanges:bool=false`;

export class ReviewModeMachine {
	state: ReviewModeState = 'Unknown';

	constructor(
		private readonly _map: DocumentView,
		private readonly _onChanged: () => void,
	) {}

	/** The engine may have said whether it records before there were any bars. */
	start(): void {
		const { stateChangeHandler, signal } = this._map;
		stateChangeHandler.follow(TRACK_CHANGES, () => this._followRecording(), signal);
	}

	is(...states: ReviewModeState[]): boolean {
		return states.includes(this.state);
	}

	/** Also before the engine confirms it. */
	isReviewing(): boolean {
		return this.is('Starting', 'On');
	}

	isRecording(): boolean {
		return this._map.stateChangeHandler.statusOf(TRACK_CHANGES).isOn === true;
	}

	// --- What the user picks

	/** Who reads begins to review as soon as the view edits. */
	request(): void {
		this._transition(this._map.isEditMode() ? this._reviewing : 'Requested', 'User');
	}

	leave(): void {
		if (this.is('Requested', 'Starting', 'On')) this._transition('Off', 'User');
	}

	// --- What the others say

	followPermission(): void {
		if (!this._editsText) {
			if (!this.is('Unknown', 'Off')) this._transition('Off', 'Permission');
		} else if (this.is('Requested')) this._transition(this._reviewing, 'Permission');
		// The engine may have made a new view, which doesn't know what was asked for.
		else if (this.is('Starting')) this._transition('Starting', 'Permission');
		else if (!this.is('On') && this.isRecording()) this._transition('On', 'Permission');
	}

	private _followRecording(): void {
		const isReviewing = this.isRecording() && this._editsText;
		if (this.is('Unknown')) this._transition(isReviewing ? 'On' : 'Off', 'CoreState');
		// "Off" can be older than the command to record.
		else if (this.is('Off', 'Starting') && isReviewing) this._transition('On', 'CoreState');
		else if (this.is('On') && !this.isRecording()) this._transition('Off', 'CoreState');
	}

	private get _editsText(): boolean {
		return this._map.isEditMode() && this._map.isText();
	}

	private get _reviewing(): ReviewModeState {
		return this.isRecording() ? 'On' : 'Starting';
	}

	/** Only who asked for the mode is led to its tab, and only who picks another one ends the recording for all. */
	private _transition(to: ReviewModeState, trigger: Trigger): void {
		const [wasRequested, wasReviewing] = [this.is('Requested'), this.isReviewing()];
		this.state = to;
		if (to === 'Starting') this._map.sendVyxCommand(reviewRecordingCommand);
		if (this.isReviewing() && (trigger === 'User' || wasRequested)) {
			this._map.uiManager.notebookbar?.selectTab('Review');
		}
		if (to === 'Off' && trigger === 'User' && wasReviewing) this._map.sendVyxCommand(reviewStopCommand);
		this._onChanged();
	}
}
