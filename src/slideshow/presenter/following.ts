/**
 * Shows that one view presents to all: the leader says each of its steps, and the others go along with it. They may
 * look around on their own, as far as the leader has come, and catch up later.
 */

import { app } from '../../core/app';
import { _ } from '../../core/translate';
import { type FollowEvents, type FollowStep, slideShowFollow } from '../../protocol/slides/following';
import type { SlideShowPresenter } from './SlideShowPresenter';

/** What the leader says, as the events of the map that it becomes here. */
export type FollowEvent = {
	[Name in keyof FollowEvents]: { type: Name } & FollowEvents[Name];
}[keyof FollowEvents];

/** Milliseconds for which keys and clicks are still meant for what the show has covered. */
const SURPRISE = 1000;
/** Milliseconds that the others wait for the leader when the server has begun anew. */
const LEADER_RETURN = 10_000;
/** Milliseconds for which it is said who presents to all in the place of this view. */
const NOTICE = 6000;

export const following = {
	/** This view presents to all. */
	isLeader(this: SlideShowPresenter): boolean {
		return this._isLeader;
	},

	setLeader(this: SlideShowPresenter, leader: boolean): void {
		this._isLeader = leader;
	},

	/** Another view presents to all. */
	isFollower(this: SlideShowPresenter): boolean {
		return this._isFollower;
	},

	setFollower(this: SlideShowPresenter, follower: boolean): void {
		this._isFollower = follower;
	},

	/** Another view presents to all, and this one goes along with its steps. */
	isFollowing(this: SlideShowPresenter): boolean {
		return this._isFollowing;
	},

	setFollowing(this: SlideShowPresenter, follow: boolean): void {
		this._isFollowing = follow;
		this._labelFollowButton();
		this.updateControls();
	},

	// --- The leader

	sendSlideShowFollowMessage(this: SlideShowPresenter, event: FollowStep['event'], data?: object): void {
		if (this._isLeader) app.socket.sendMessage(slideShowFollow.write({ event, data }));
	},

	/** The server has forgotten this page's view, and perhaps that of the leader, who will come back too. */
	_onViewReplaced(this: SlideShowPresenter): void {
		if (this._checkAlreadyPresenting()) this.sendSlideShowFollowMessage('newfollowmepresentation');
		if (!this._isFollower) return;
		this._presenterViewId = null;
		const look = () => this._isFollower && this._presenterViewId === null && this._endFollowing();
		app.timerRegistry.setTimeout('leaderreturn', look, LEADER_RETURN);
	},

	/** Tells the others that this view's show ends, or begins again from its first slide. */
	_stopLeading(this: SlideShowPresenter): void {
		this.sendSlideShowFollowMessage('endpresentation');
		this.setLeader(false);
		this.setFollowing(false);
	},

	// --- The others

	handleFollowMeEvents(this: SlideShowPresenter, event: FollowEvent): void {
		const { _slideShowNavigator: navigator } = this;
		this.setFollower(true);
		switch (event.type) {
			case 'newfollowmepresentation':
				this._setPresenterViewId(event.viewId);
				if (!this._checkAlreadyPresenting()) this._joinShow();
				else if (this._hasLostLead) this._tellOfOtherLeader();
				this._hasLostLead = false;
				break;
			case 'slideshowfollowon':
				this._setPresenterViewId(event.viewId);
				break;
			case 'displayslide':
				navigator.setLeaderSlide(event);
				navigator.resetLeaderEffect();
				if (this._isFollowing) navigator.followLeaderDisplaySlide(navigator.getLeaderSlide());
				break;
			case 'effect':
				navigator.setLeaderEffect(event);
				if (this._isFollowing) navigator.followLeaderEffect();
				break;
			case 'skipalleffect':
				navigator.setLeaderEffect({ currentEffect: Number.POSITIVE_INFINITY });
				if (this._isFollowing) navigator.followLeaderEffect();
				break;
			case 'dispatcheffect':
				if (this._isFollowing) navigator.dispatchEffect(false);
				break;
			case 'rewindeffect':
				if (this._isFollowing) navigator.followLeaderEffect();
				break;
			case 'followvideo':
				if (this._isFollowing) navigator.followVideo(event);
				break;
			case 'endpresentation':
				this._hasLostLead = this._isLeader;
				this._onLeaderGone();
		}
		this.updateControls();
	},

	/**
	 * Says that another view presents to all, where both have begun at the same moment. This view's show goes on for
	 * itself.
	 */
	_tellOfOtherLeader(this: SlideShowPresenter): void {
		const name = this._map.getViewName(this._presenterViewId!);
		const text = _('%1 is presenting').replace('%1', () => name ?? '');
		this._slideShowHandler.addA11yString(text);
		if (!this._slideNavContainer) return;
		if (!this._followBtn) this._addFollowButton();
		this._showSlideControls(NOTICE);
		this._map.tooltip?.showFor(this._followBtn!, text, NOTICE);
	},

	_joinShow(this: SlideShowPresenter): void {
		this.setFollowing(true);
		const slide = Math.max(0, this._slideShowNavigator.getLeaderSlide());
		this._map.fire('newpresentinwindow', { startSlideNumber: slide });
	},

	/** The leader's show is over. It ends here too, unless people were looking around in it on their own. */
	_onLeaderGone(this: SlideShowPresenter): void {
		const { _slideShowNavigator: navigator } = this;
		this._presenterViewId = null;
		this._presentingSnackbarDismissed = false;
		this.schedulePresentingSnackbarUpdate();
		this.setLeader(false);
		this.setFollower(false);
		navigator.resetLeaderEffect();
		navigator.resetLeaderSlide();
		this.showFollow(true);
		if (!this._isFollowing) return;
		this.setFollowing(false);
		// It may not even have begun.
		this._notesLeft?.abort();
		this._notesLeft = undefined;
		this.endPresentation(true);
	},

	/** Notes which view presents to all. Of two that begin at the same time, the last one counts. */
	_setPresenterViewId(this: SlideShowPresenter, viewId: unknown): void {
		this.schedulePresentingSnackbarUpdate();
		this.showFollow(false);
		if (typeof viewId !== 'number' || !(viewId >= 0)) return;
		if (viewId !== this._presenterViewId) this._presentingSnackbarDismissed = false;
		this._presenterViewId = viewId;
	},

	/** The leader may have left without a word. While this page has no connection, it knows of nobody. */
	_onViewsListed(this: SlideShowPresenter): void {
		const viewId = this._presenterViewId;
		if (viewId !== null && !this._map.hasInfoForView(viewId)) this._endFollowing();
	},

	_endFollowing(this: SlideShowPresenter): void {
		this.handleFollowMeEvents({ type: 'endpresentation' });
	},

	// --- Their own steps

	/** Whether people may take this step of their own, which ends that they follow. Nobody gets ahead of the leader. */
	takeOwnStep(this: SlideShowPresenter, isForward: boolean): boolean {
		const isOpen = this._isWayOpen(isForward);
		if (isOpen && this._isFollowing) this.setFollowing(false);
		return isOpen;
	},

	_isWayOpen(this: SlideShowPresenter, isForward: boolean): boolean {
		if (!this._isLimited() || this._endText) return true;
		const { _slideShowNavigator: navigator } = this;
		const slide = navigator.wantedSlideIndex ?? 0;
		return isForward ? slide < navigator.getLeaderSlide() : slide > 0;
	},

	/** Whether this view can't get ahead of the leader. Whoever gives a show of their own meanwhile goes where they like. */
	_isLimited(this: SlideShowPresenter): boolean {
		return this._isFollower && this._beganFollowing;
	},

	/** The last slide to which people can go: for a follower, where the leader has come to. */
	getLastOpenSlide(this: SlideShowPresenter): number {
		const last = this._getSlidesCount() - 1;
		return this._isLimited() ? Math.min(last, this._slideShowNavigator.getLeaderSlide()) : last;
	},

	/** A show of somebody else has just covered the page: keys and clicks may still be meant for what was there. */
	hasJustTakenOver(this: SlideShowPresenter): boolean {
		return this._beganFollowing && performance.now() - this._beganAt < SURPRISE;
	},
};
