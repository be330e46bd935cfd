/** Which comments show: all or none, with the resolved ones or without, and those of the part in view. */

import { app } from '../../../core/app';
import type { Comment } from '../Comment';
import type { CommentSection } from '../CommentSection';

export const visibility = {
	/** As people have left it, before there were any comments to show. */
	_readSwitches(this: CommentSection): void {
		const isOn = (command: string) => String(this.map.stateChangeHandler.getItemValue(command)) !== 'false';
		this.show = isOn('showannotations');
		this.showResolved = isOn('.vyx:ShowResolvedAnnotations');
	},

	_onCommandState(this: CommentSection, command: string, state: unknown): void {
		const isOn = String(state) === 'true';
		if (command === 'showannotations') this.setView(isOn);
		else if (command === '.vyx:ShowResolvedAnnotations') this.setViewResolved(isOn);
	},

	setView(this: CommentSection, on: boolean): void {
		this.show = on;
		this.update();
	},

	setViewResolved(this: CommentSection, on: boolean): void {
		this.showResolved = on;
		this.update();
	},

	isCardShown(this: CommentSection, { data }: Comment): boolean {
		const isOnPart =
			!data.part || app.file.fileBasedView || data.part === this.map._docLayer.getSelectedPart();
		return this.show && isOnPart && (this.showResolved || !data.resolved);
	},

	/** Somebody goes to another sheet or slide. What is half written belongs to this one. */
	beforePartChange(this: CommentSection): void {
		if (app.file.fileBasedView) return;
		this.openCard?.leaveBox();
		if (this.openCard && !this.openCard.hasNewText()) this.openCard.closeBox();
	},

	/** Another sheet or slide is shown. Nobody goes on writing where they can't see it. */
	onPartChange(this: CommentSection): void {
		if (this.openCard && !this.isCardShown(this.openCard)) this.openCard.leaveBox();
		if (this.map._docLayer.isTavlo() && this.hasList) this.showReports();
		else this.update();
	},

	_updateEditability(this: CommentSection): void {
		for (const card of this.commentList) if (card.isMade) card.updateEditability();
	},
};
