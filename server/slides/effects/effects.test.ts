/*
 * Checks effects from their stored lines to what a show draws of them, and the ways in which
 * people change them. Decks are written as text, and `show` plays the tree of a slide in the real
 * slideshow engine, on a clock that moves only when a test calls `pass`. The tests of editing work
 * through a joined view, with the functions of the gallery or events for the pane, and compare the
 * effects then present, also after undoing.
 */
import { expect, test } from 'vitest';
import { ActivityQueue } from '../../../src/slideshow/engine/clock/ActivityQueue';
import { ElapsedTime } from '../../../src/slideshow/engine/clock/ElapsedTime';
import { TimerEventQueue } from '../../../src/slideshow/engine/clock/TimerEventQueue';
import { AnimatedElement } from '../../../src/slideshow/engine/elements/AnimatedElement';
import { SlideAnimations } from '../../../src/slideshow/engine/SlideAnimations';
import { pasteObjects } from '../../objects/commands/clipboard';
import { assignLayout } from '../layouts';
import type { Slide } from '../Slide';
import { SlidesDocument } from '../SlidesDocument';
import { chooseEffect, chosenKind } from './choosing';
import { EffectsDeck } from './EffectsDeck';
import { presets } from './presets';
import type { StoredEffect } from './StoredEffect';
import { animationsOf, interactionsOf } from './tree';

/** In the middle of a slide whose sides are 15840 and 8910. */
class TestElement extends AnimatedElement {
	override refreshContent(): void {
		// The same box as that of `square`: its middle is 6920 + 1000 = 7920 and 3455 + 1000 =
		// 4455, half the sides of the slide. The offsets expected below rest on this.
		this.look = { box: { x: 6920, y: 3455, width: 2000, height: 2000 } };
	}
}

const square = (id: number, more: object = {}) =>
	JSON.stringify({ id, kind: 'shape', transform: [2000, 0, 0, 2000, 6920, 3455], ...more });
/**
 * Paragraphs count from the title, which is 0. The blank line between "a" and "b" counts too, so
 * these are 1 and 3, and shows name them "2_1" and "2_3".
 */
const deckWith = (...effects: StoredEffect[]) =>
	new SlidesDocument(
		'presentation',
		'deck.slides',
		`# One\na\n\nb\n--- objects\n{"id":2,"kind":"text"}\n${square(3, { name: 'Sun' })}\n${square(4)}\n--- effects\n${effects.map((effect) => JSON.stringify(effect)).join('\n')}\n`,
		() => 1,
	);

/** As the page plays them, by frames of a twentieth of a second. */
function show(slide: Slide) {
	let now = 0;
	const context = {
		timerEventQueue: new TimerEventQueue(new ElapsedTime(undefined, () => now)),
		activityQueue: new ActivityQueue(),
		getRenderer: () => undefined,
	};
	// There is a tree only if at least one effect has a known kind and a target that exists.
	const animations = new SlideAnimations(context, animationsOf(slide)!, interactionsOf(slide), {
		createAnimatedElement: (id, title) => {
			const place = { id, title, slideHash: slide.id, slideWidth: slide.width, slideHeight: slide.height };
			const element = new TestElement(place, context);
			element.refreshContent();
			return element;
		},
		playerOf: () => undefined,
	});
	const pass = (seconds: number) => {
		// Stopping half a frame early keeps rounding errors in the sum of many 0.05 from adding or
		// dropping a frame. The clock moves on after a frame, so the last one plays 0.05 before
		// the new `now`.
		for (const end = now + seconds - 0.025; now < end; now += 0.05) {
			context.timerEventQueue.process();
			context.activityQueue.process();
			context.activityQueue.processDequeued();
		}
	};
	animations.start({ notifyAnimationsEnd() {} });
	pass(0.05);
	const visible = () =>
		[...animations.getAnimatedElementMap()]
			.flatMap(([id, { state }]) => (state.isVisible ? id : []))
			.join(' ');
	return { animations, pass, visible };
}

const shown = {};
const hidden = { hidden: true };
/**
 * With 0 digits, numbers may differ by less than 0.5. That is coarse for a factor, but the offsets
 * are bound to it: zoomed to 0.5 about the middle, x moves by 7920 × 0.5 = 3960.
 */
const moved = (...transform: number[]) => ({ transform: transform.map((value) => expect.closeTo(value, 0)) });

test.each<[kind: string, before: object, halfway: object, after: object]>([
	['appear', hidden, shown, shown],
	['fade', hidden, { alpha: expect.closeTo(0.5) }, shown],
	['fly', hidden, moved(1, 0, 0, 1, 0, 2727.5), shown],
	['wipe', hidden, { clip: expect.anything() }, shown],
	['zoom', hidden, moved(0.5, 0, 0, 0.5, 3960, 2227.5), shown],
	['grow', shown, moved(1.25, 0, 0, 1.25, -1980, -1113.75), moved(1.5, 0, 0, 1.5, -3960, -2227.5)],
	['spin', shown, moved(-1, 0, 0, -1, 15840, 8910), moved(1, 0, 0, 1, 0, 0)],
	['color', shown, { colorOverride: expect.anything() }, { colorOverride: { fill: 'rgb(232,113,10)' } }],
	['disappear', shown, hidden, hidden],
	['fadeout', shown, { alpha: expect.closeTo(0.5) }, hidden],
	['flyout', shown, moved(1, 0, 0, 1, 0, 2727.5), hidden],
])('the effect "%s" plays as its name says', (kind, before, halfway, after) => {
	const { animations, pass } = show(deckWith({ object: 3, kind, duration: 2 }).slides[0]);
	const element = animations.getAnimatedElementMap().get('3')!;
	expect([element.place.title, element.getDrawState()]).toEqual(['Sun', before]);
	expect(animations.nextEffect()?.info.presetLabel).toBe(presets[kind].text);
	// The frames run from 0 to 1.0 seconds after the click, so the last one is exactly halfway
	// through the 2 seconds.
	pass(1.05);
	expect(element.getDrawState()).toEqual(halfway);
	pass(1.2);
	expect([element.getDrawState(), animations.isPlaying]).toEqual([after, false]);
});

// "each" makes a click for 2_1 and another for 2_3. The fade joins the latter and runs from 1 to 2
// seconds; object 4 would go at 2 + 0.5 = 2.5. An object that isn't there and a kind that is no
// preset add nothing.
test('effects begin with clicks, with each other, after each other, or with a click on an object', () => {
	const { animations, pass, visible } = show(
		deckWith(
			{ kind: 'appear', paragraph: 'each' },
			{ object: 3, kind: 'fade', start: 'with', delay: 1, duration: 1 },
			{ object: 4, kind: 'disappear', start: 'after', delay: 0.5 },
			{ object: 3, kind: 'disappear', start: 4 },
			{ object: 99, kind: 'appear' },
			{ object: 3, kind: 'constructor' },
		).slides[0],
	);
	expect(visible()).toBe('4');
	animations.nextEffect();
	pass(0.1);
	expect(visible()).toBe('2_1 4');
	animations.nextEffect();
	pass(0.5);
	expect(visible()).toBe('2_1 2_3 4');
	// This makes 2.3 seconds since the click: the fade is over, but object 4 still has a little
	// time left.
	pass(1.8);
	expect(visible()).toBe('2_1 2_3 3 4');
	animations.rewindEffect();
	expect(visible()).toBe('2_1 4');
	// Both squares cover this point, but only object 4 is waited for, so it is the one found. The
	// click plays a sequence of its own, and the main one can still go on afterwards.
	animations.click(animations.clickSourceAt({ x: 7000, y: 4000 })!.id);
	pass(0.1);
	expect([visible(), animations.nextEffect()]).toEqual(['2_1 4', expect.anything()]);
});

test('the gallery gives effects to what is selected, or to the text, and each choice is one step', () => {
	const deck = deckWith();
	const [{ objects }] = deck.slides;
	const view = deck.join({ send() {}, sendBinary() {} }, 'Ada');
	const kinds = () =>
		objects.effects.present.map(({ object, fields }) => `${object} ${fields.kind}`).join(', ');
	chooseEffect(view, 'fly');
	view.objectSelection.select([3, 4]);
	chooseEffect(view, 'zoom');
	chooseEffect(view, 'spin');
	// An entrance like the zoom, so it takes over the zoom's place in the order, while the spin,
	// an emphasis, stays. One undo takes back the change to both objects.
	chooseEffect(view, 'fade');
	expect([kinds(), chosenKind(view)]).toEqual(['2 fly, 3 fade, 4 fade, 3 spin, 4 spin', 'spin']);
	view.history.undo();
	expect(kinds()).toBe('2 fly, 3 zoom, 4 zoom, 3 spin, 4 spin');

	const [text] = objects.effects.present;
	// Each call moves it by one place, so it takes two to pass both zooms.
	objects.effects.move({}, text, 1);
	objects.effects.move({}, text, 1);
	expect(kinds()).toBe('3 zoom, 4 zoom, 2 fly, 3 spin, 4 spin');
	chooseEffect(view, 'none');
	expect(kinds()).toBe('2 fly');
	view.history.undo();
	objects.remove({}, ...objects.find([4]));
	expect(kinds()).toBe('3 zoom, 2 fly, 3 spin');

	// They come along with copies, and through the file.
	pasteObjects(view, objects.copy(objects.find([3])));
	const copy = deck.insert({}, 1, deck.slides[0].toStored());
	const again = new SlidesDocument('presentation', 'deck.slides', deck.write(), () => 1);
	// The pasted object brings its own zoom and spin, which come after the others.
	for (const { objects: page } of [deck.slides[0], copy, ...again.slides]) {
		const own = page.effects.present.map(({ fields }) => fields.kind);
		expect(own).toEqual(['zoom', 'fly', 'spin', 'zoom', 'spin']);
	}
});

test('"animation" in the line before a slide has its text come point by point', () => {
	const deck = new SlidesDocument(
		'presentation',
		'deck.slides',
		'--- animation=appear\n# One\na\nb\n',
		() => 1,
	);
	const { animations, visible, pass } = show(deck.slides[0]);
	animations.nextEffect();
	pass(0.1);
	expect(visible()).toBe(`${deck.slides[0].objectId}_1`);

	// Its points go into boxes of their own, and come as before.
	const box = assignLayout({}, deck.slides[0], 3)!;
	// The points are counted anew in their box, from 0, as the title is no longer among them.
	const divided = show(deck.slides[0]);
	expect(divided.visible()).toBe('');
	expect([...divided.animations.getAnimatedElementMap().keys()]).toEqual([`${box.id}_0`, `${box.id}_1`]);
});

test('an effect that waits for a click on an object which is gone is said to wait for any', () => {
	const deck = deckWith({ object: 3, kind: 'fly', start: 4 });
	const sent: string[] = [];
	const view = deck.join({ send: (line) => sent.push(line), sendBinary() {} }, 'Ada');
	const { objects } = deck.slides[0];
	const shownStart = () => {
		new EffectsDeck(view).open();
		return /"selectedEntries":\["(\d+)"\]/.exec(sent.at(-1)!)?.[1];
	};
	// The entries 0 to 2 are the general starts, so any higher one stands for an object.
	expect(Number(shownStart())).toBeGreaterThan(2);
	objects.remove({}, ...objects.find([4]));
	expect(shownStart()).toBe('0');
});

test('beside the slide, effects are put in order and timed, each change being one step', () => {
	const deck = deckWith({ object: 3, kind: 'fly' }, { object: 4, kind: 'spin' });
	const view = deck.join({ send() {}, sendBinary() {} }, 'Ada');
	const { effects } = deck.slides[0].objects;
	const first = () => {
		// Start, delay and duration are left, and JSON drops those that are undefined.
		const { object, kind, path, ...timing } = effects.present[0]?.fields ?? {};
		return JSON.stringify([kind, timing]);
	};
	const pane = new EffectsDeck(view);
	const use = (id: string, cmd: string, data = '') => {
		pane.onEvent({ windowId: '', type: '', id, cmd, data });
		return first();
	};
	use('effects', 'select', String(effects.present[1].id));
	expect(use('effect-up', 'click')).toBe('["spin",{}]');
	// Already the first, so nothing moves and no step is added to the history.
	expect(use('effect-up', 'click')).toBe('["spin",{}]');
	// Only the number before the semicolon counts: 4 less the three general starts is 1, the
	// second object, whose id is 3.
	expect(use('effect-start', 'selected', '4;On Click of Sun')).toBe('["spin",{"start":3}]');
	expect(use('effect-delay', 'value', '1.5')).toBe('["spin",{"start":3,"delay":1.5}]');
	expect(use('effect-duration', 'value', '-1')).toBe('["spin",{"start":3,"delay":1.5}]');
	expect(use('effect-remove', 'click')).toBe('["fly",{}]');
	// These take back the removal, the delay and the start. The refused move and the negative
	// duration left no steps, so the next undo reaches the move itself.
	for (let i = 0; i < 3; i++) view.history.undo();
	expect(first()).toBe('["spin",{}]');
	view.history.undo();
	expect(first()).toBe('["fly",{}]');
});
