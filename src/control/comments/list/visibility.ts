/** Which comments show: all or none, with the resolved ones or without, and those of the part in view. */

import { app } from '../../../core/app';
import type { A11yTextInput } from '../../../layer/marker/A11yTextInput';
import type { CommandStatus } from '../../../map/handler/StateChanges';
import { CommentLayoutStatus } from '../../../protocol/comments';
import type { Comment } from '../Comment';
import type { CommentSection } from '../CommentSection';
import { updateFaces } from '../card/elements';
import { anchorOf } from '../records/CommentData';
import { ScrollAnnotation } from '../ScrollAnnotation';

const SHOW_CHANGES = '.vyx:ShowTrackedChanges';

export const visibility = {
	/** Follows what people want to see, which they may have chosen before there were any comments. */
	_followSwitches(this: CommentSection): void {
		const { map, signal } = this;
		const { stateChangeHandler: states } = map;
		states.follow('showannotations', ({ isOn }) => this.setView(isOn !== false), signal);
		states.follow('.vyx:ShowResolvedAnnotations', ({ isOn }) => this.setViewResolved(isOn !== false), signal);
		this.showRemoved = states.statusOf(SHOW_CHANGES).isOn !== false;
		const onChanges = ({ isOn }: CommandStatus) => {
			const wasShown = this.showRemoved;
			this.showRemoved = isOn !== false;
			// The server doesn't tell of removed ones while they are hidden.
			if (this.showRemoved && !wasShown) this.askForLists();
			this.update();
		};
		states.follow(SHOW_CHANGES, onChanges, signal);
	},

	/** Asks what has become of the comments that were removed with the changes: they are back, or gone for good. */
	_onCommandSent(this: CommentSection, command: string): void {
		if (/^\.vyx:(Accept|Reject)AllTrackedChanges$/.test(command)) this.askForLists();
	},

	setView(this: CommentSection, on: boolean): void {
		this.show = on;
		this.update();
	},

	setViewResolved(this: CommentSection, on: boolean): void {
		this.showResolved = on;
		this.update();
	},

	isCardShown(this: CommentSection, card: Comment): boolean {
		const { data } = card;
		const isOnPart =
			!data.part || app.file.fileBasedView || data.part === this.map._docLayer.getSelectedPart();
		return isOnPart && this._isWanted(card);
	},

	/** True for what people want to see, on whichever part it is. */
	_isWanted(this: CommentSection, { data }: Comment): boolean {
		const isRemoved = data.layoutStatus === CommentLayoutStatus.DELETED;
		return this.show && (this.showResolved || !data.resolved) && (this.showRemoved || !isRemoved);
	},

	/** Leads on who has selected a comment that no longer shows, or is at its card. Runs ahead of each layout. */
	_followVisibility(this: CommentSection): void {
		const { selectedComment: root } = this;
		if (root && !this.threads.threadOf(root).some((card) => this.isCardShown(card))) this.unselect();
		this.passFocusOn();
		this._offerOtherParts();
		this._tellScreenReader();
	},

	/** Offers buttons to the next slide with comments, as long as slides show one at a time. */
	_offerOtherParts(this: CommentSection): void {
		const isOffered =
			this.map._docLayer.isSlidra() &&
			!window.mode.isSmallScreenDevice() &&
			!app.file.fileBasedView &&
			this.show &&
			this.commentList.length > 0;
		if (!isOffered) {
			this.scrollAnnotation?.remove();
			this.scrollAnnotation = undefined;
			return;
		}
		this.scrollAnnotation ??= new ScrollAnnotation(this).addTo(this.map);
		this.scrollAnnotation.update();
	},

	/** The index of the nearest page behind the shown one (1) or before it (-1) that has comments. */
	findPartWithComment(this: CommentSection, direction: 1 | -1): number | undefined {
		const current = this.map.getCurrentPartNumber();
		const pages = new Set(
			this.commentList.filter((card) => this._isWanted(card)).map(({ data }) => data.part),
		);
		const distances = Array.from(
			pages,
			(part = '') => (app.slidra.getIndexFromPart(part) - current) * direction,
		).filter((distance) => distance > 0);
		return distances.length ? current + Math.min(...distances) * direction : undefined;
	},

	goToPartWithComment(this: CommentSection, direction: 1 | -1): boolean {
		const part = this.findPartWithComment(direction);
		if (part !== undefined) this.map.setPart(part);
		return part !== undefined;
	},

	/** Has people with a screen reader hear of comments in the text itself. */
	_tellScreenReader(this: CommentSection): void {
		const input = this.map._textInput;
		if (!('setA11yComments' in input)) return;
		const cards = this.commentList.filter(({ isLocal, data }) => {
			const isThere = !isLocal && !data.trackchange && data.layoutStatus !== CommentLayoutStatus.DELETED;
			return isThere && (this.showResolved || !data.resolved);
		});
		(input as A11yTextInput).setA11yComments(
			cards.map(({ data }) => ({ ...data, anchorPos: anchorOf(data) })),
		);
	},

	/** Saves what is half written before somebody goes to another sheet or slide: it belongs to this one. */
	beforePartChange(this: CommentSection): void {
		if (app.file.fileBasedView) return;
		this.openCard?.leaveBox();
		if (this.openCard && !this.openCard.hasNewText()) this.openCard.closeUnchanged();
	},

	/** Shows the comments of another sheet or slide. Nobody goes on writing where they can't see it. */
	onPartChange(this: CommentSection): void {
		const { openCard } = this;
		if (openCard && !this.isCardShown(openCard)) openCard.leaveBox();
		// Somebody has deleted its sheet: its writer goes on with it here.
		if (openCard?.data.tab === -1) openCard.data.tab = this.map._docLayer._selectedPart;
		if (this.map._docLayer.isTavlo() && this.hasList) this.showReports();
		else this.update();
	},

	/** Draws the faces anew: somebody has come or gone, or has another picture. */
	updateAvatars(this: CommentSection): void {
		updateFaces();
		this.containerObject?.requestReDraw();
	},

	_updateEditability(this: CommentSection): void {
		for (const card of this.commentList) if (card.isMade) card.updateEditability();
	},
};
