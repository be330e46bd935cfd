/*
 * Plays the lines that a view hears about somebody else's show and checks what becomes of its own.
 * tell passes each line to its handler in slideShowMessages, and state puts the presenter's flags
 * into words, so that a test can compare role and show at once. A view may be a follower, knowing
 * of a show, without following it, and its own show may go on when the other ends. page and
 * presenter are shared by the tests and made anew before each one.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { createTestPresenter, describeSlides } from '../../../test/testShow';
import type { ViewInfo } from '../../protocol/session';
import type { PlayedEffects } from '../../protocol/slides/following';
import { slideShowMessages } from '../messages';
import type { SlideShowPresenter } from './SlideShowPresenter';

let page: ReturnType<typeof createTestPresenter>;
let presenter: SlideShowPresenter;

beforeEach(() => {
	// Ends what the test before has left running. Before the first test there is no presenter yet,
	// and without a running show the call returns at once.
	presenter?.endPresentation(true);
	page = createTestPresenter();
	({ presenter } = page);
	// The place in the list is the id of the view: Ada is 0, Ben 1 and Cleo 2, which the viewId in
	// the lines below refers to.
	for (const [id, username] of ['Ada', 'Ben', 'Cleo'].entries()) {
		page.map._viewInfo.set(id, { id, username } as ViewInfo);
	}
});

function tell(...steps: string[]): void {
	for (const step of steps) {
		const row = slideShowMessages.find(({ word }) => word === 'slideshowfollow')!;
		row.handle(page.map._docLayer, `slideshowfollow ${step}`);
	}
}

const describeFour = () =>
	describeSlides(
		page,
		['a', 'b', 'c', 'd'].map((hash) => ({ hash })),
	);

/**
 * Flags that are false drop out, so an empty string means neither a role nor a show.
 */
const state = () =>
	[
		presenter._isLeader && 'leader',
		presenter._isFollower && 'follower',
		presenter._isFollowing && 'following',
		presenter._checkAlreadyPresenting() && 'show',
	]
		.filter(Boolean)
		.join(' ');

const BEGIN = 'newfollowmepresentation {"viewId":0}';

// No slides are described here: a show counts as running from its beginning, before anything of it
// is known.
test.each<[string, string[], string]>([
	['goes along', [BEGIN], 'follower following show'],
	['hears twice of it', [BEGIN, BEGIN], 'follower following show'],
	[
		'has its place before its beginning',
		['displayslide {"currentSlide":2}', BEGIN],
		'follower following show',
	],
	['only hears that there is one', ['slideshowfollowon {"viewId":0}', 'dispatcheffect'], 'follower'],
	['sees its end', [BEGIN, 'endpresentation'], ''],
	[
		'sees its end twice, and another one',
		[BEGIN, 'endpresentation', 'endpresentation', BEGIN],
		'follower following show',
	],
])('a view that %s is where it should be', (_name, steps, expected) => {
	tell(...steps);
	expect(state()).toBe(expected);
});

test('a show that was joined is as far as its leader is once its slides are known, and nobody gets ahead', () => {
	// Both places come before the slides do. The later one counts: onSlideShowInfo starts at the
	// leader's slide, 2, once the description has it.
	tell(BEGIN, 'displayslide {"currentSlide":1}', 'displayslide {"currentSlide":2}');
	describeFour();
	const { _slideShowNavigator: navigator } = presenter;
	expect(navigator.wantedSlideIndex).toBe(2);
	navigator.displaySlide(2);
	presenter._beganAt = Number.NEGATIVE_INFINITY;
	// The leader is on 2, so a click can't go on to 3. Stepping back is allowed, but ends the
	// following: the leader's move to 3 then leaves this view on 1, until followLeaderSlide takes
	// it there.
	navigator.onClick();
	expect([navigator.wantedSlideIndex, state()]).toEqual([2, 'follower following show']);
	navigator.stepBack();
	expect([navigator.wantedSlideIndex, state()]).toEqual([1, 'follower show']);
	tell('displayslide {"currentSlide":3}');
	expect(navigator.wantedSlideIndex).toBe(1);
	navigator.followLeaderSlide();
	expect([navigator.wantedSlideIndex, state()]).toEqual([3, 'follower following show']);

	// Who looks around on their own may go on with that.
	presenter.setFollowing(false);
	tell('endpresentation');
	expect(state()).toBe('show');
});

test('a show begins also where somebody has deleted its slide meanwhile', () => {
	// Four slides have the indexes 0 to 3, so there is none at 9, and the show begins with the
	// first.
	page.map.fire('newpresentinwindow', { startSlideNumber: 9 });
	describeFour();
	expect(presenter._slideShowNavigator.wantedSlideIndex).toBe(0);
});

test('steps on a slide are taken once, whichever of their two lines comes first', () => {
	tell(BEGIN, 'displayslide {"currentSlide":0}');
	describeFour();
	const { _slideShowNavigator: navigator, _slideShowHandler: handler } = presenter;
	navigator.displaySlide(0);
	const effects = {
		currentEffect: 0,
		clicked: [] as readonly string[],
		nextEffect: () => ++effects.currentEffect,
		click: (id: string) => {
			effects.clicked = [...effects.clicked, id];
		},
		playTo: ({ currentEffect, clicked = [] }: PlayedEffects) => {
			// Stops at 9 as the last effect, which gives skipping all of them an end to reach.
			Object.assign(effects, { currentEffect: Math.min(currentEffect, 9), clicked });
		},
		end() {},
		reset() {},
	};
	Object.assign(handler, { animations: effects, announceEffect() {} });
	// The count carries over from one entry of ways to the next, so their order matters.
	const after = (...steps: string[]) => {
		tell(...steps);
		return effects.currentEffect;
	};
	const playTo = vi.spyOn(effects, 'playTo');
	// A step comes as a bare word and as a line with the number reached. From 0, the first pair
	// gives 1 and not 2; in the second the number comes first, and the word after it adds nothing
	// to 2. A number alone jumps, here to 5, and going back works in either order, too.
	const ways = [
		after('dispatcheffect', 'effect {"currentEffect":1}'),
		after('effect {"currentEffect":2}', 'dispatcheffect'),
		after('effect {"currentEffect":5}'),
		after('rewindeffect', 'effect {"currentEffect":4}'),
		after('effect {"currentEffect":3}', 'rewindeffect'),
		after('skipalleffect'),
	];
	expect(ways).toEqual([1, 2, 5, 4, 3, 9]);

	tell('effect {"currentEffect":9,"clicked":["7"]}');
	// playTo gets the effects without the clicked objects. These go to click afterwards, which
	// puts '7' into the list that playTo has just emptied.
	expect(playTo).toHaveBeenLastCalledWith({ currentEffect: 9, clicked: [] });
	expect(effects.clicked).toEqual(['7']);
});

test('whoever gives a show of their own goes where they like while another one begins', () => {
	page.map.fire('newpresentinwindow', {});
	describeFour();
	presenter._slideShowNavigator.displaySlide(0);
	tell(BEGIN);
	// Hearing of the other show makes this view a follower, but not a following one, so its click
	// leads on to slide 1.
	expect(state()).toBe('follower show');
	presenter._slideShowNavigator.onClick();
	expect(presenter._slideShowNavigator.wantedSlideIndex).toBe(1);
});

test('of two who begin at the same moment, one hears that the other presents, and goes on alone', () => {
	presenter.setLeader(true);
	page.map.fire('newpresentinwindow', {});
	tell('newfollowmepresentation {"viewId":2}');
	expect(state()).toBe('leader follower show');
	// While this view leads, it gets no button to follow the other one. That comes once it has
	// lost the lead and hears of a show again, with its own still running.
	expect(presenter._followBtn).toBeNull();
	tell('endpresentation', BEGIN);
	expect(state()).toBe('follower show');
	expect(presenter._followBtn?.ariaLabel).toBe('Follow Presenter');
});

test('a leader tells of a show once it has begun, and of its end; one that fails is nobody’s', () => {
	const sent = () => page.sent.filter((line) => String(line).startsWith('slideshowfollow'));
	page.map.wopi.DisablePresentation = true;
	Object.assign(page.map.uiManager, { showInfoModal() {} });
	presenter.setLeader(true);
	page.map.fire('newpresentinwindow', {});
	expect([sent(), state()]).toEqual([[], '']);
	page.map.wopi.DisablePresentation = false;
	// The lead has to be taken again, as the show that failed to begin gave it up.
	presenter.setLeader(true);
	page.map.fire('newpresentinwindow', {});
	presenter.endPresentation(true);
	// Finds no show any more and returns early, so the end is told once.
	presenter.endPresentation(true);
	expect(sent()).toEqual(['slideshowfollow newfollowmepresentation', 'slideshowfollow endpresentation']);
	expect(state()).toBe('');
});

test('people beside the show hear who presents, as long as that lasts', async () => {
	tell('slideshowfollowon {"viewId":0}');
	await expect.poll(() => page.notices).toEqual(['Ada is presenting']);
	// The id may come as a string or as a number. Both mean Cleo, and her notice takes the place
	// of Ada's instead of standing beside it.
	tell('slideshowfollowon {"viewId":"2"}', 'slideshowfollowon {"viewId":2}');
	await expect.poll(() => page.notices).toEqual(['Cleo is presenting']);
	// Gone without a word.
	page.map._viewInfo.delete(2);
	// No 'endpresentation' has come: that the presenting view is missing from the list is enough
	// to take away the notice and the role of follower.
	page.map.fire('updateviewslist');
	await expect.poll(() => page.notices).toEqual([]);
	expect(state()).toBe('');
});
