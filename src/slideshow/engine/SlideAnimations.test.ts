/*
 * Plays small trees of effects through `SlideAnimations` with the real queues, on a clock that
 * moves only when a test calls `pass`. `animationsOf` builds the tree, starts it and lets one
 * frame go by; the tests then step, click, skip or rewind and compare what `looks` tells of the
 * visible objects. The clock, the queues and the count of ended shows are made anew before each
 * test. The renderer only notes in `moving` which objects are being animated.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { console } from '../../core/console';
import type { AnimationNodeInfo } from '../../protocol/slides/animations';
import { ActivityQueue } from './clock/ActivityQueue';
import { ElapsedTime } from './clock/ElapsedTime';
import { TimerEventQueue } from './clock/TimerEventQueue';
import { AnimatedElement } from './elements/AnimatedElement';
import { SlideAnimations } from './SlideAnimations';

/** Each object is a square of 100 in a row, on a slide of 1000 by 1000. */
class TestElement extends AnimatedElement {
	override refreshContent(): void {
		// The id gives the place: object 3 begins at x = 300, so its middle is at 350.
		this.look = { box: { x: 100 * Number.parseInt(this.place.id, 10), y: 0, width: 100, height: 100 } };
	}
}

let now: number;
let context: SlideAnimations['context'];
let ends: number;
const moving = new Set<string>();

beforeEach(() => {
	now = 0;
	ends = 0;
	const clock = new ElapsedTime(undefined, () => now);
	context = {
		timerEventQueue: new TimerEventQueue(clock),
		activityQueue: new ActivityQueue(),
		// Stands in for the drawing: an object is in `moving` from the notice that its animation
		// started until the notice that it ended.
		getRenderer: () => ({
			notifyAnimationStarted: (id) => moving.add(id),
			notifyAnimationEnded: (id) => moving.delete(id),
		}),
	};
});

/** In frames of a tenth of a second. */
function pass(seconds: number): void {
	// Stopping half a frame early keeps rounding errors from adding a frame. From 0, `pass(0.3)`
	// has its end at 0.25 and runs frames at 0, 0.1 and 0.2. The clock then stands at 0.3, a
	// moment that only the next call processes.
	for (const end = now + seconds - 0.05; now < end; now += 0.1) {
		context.timerEventQueue.process();
		context.activityQueue.process();
		context.activityQueue.processDequeued();
	}
}

function animationsOf(effects: AnimationNodeInfo[], interactive: AnimationNodeInfo[] = []): SlideAnimations {
	// All main effects share one sequence and are stepped through in order. Each interactive
	// effect gets a sequence of its own, so several can wait for the same click independently.
	const root: AnimationNodeInfo = {
		nodeName: 'Par',
		nodeType: 'TimingRoot',
		children: [
			{ nodeName: 'Seq', nodeType: 'MainSequence', children: effects },
			...interactive.map(
				(effect): AnimationNodeInfo => ({
					nodeName: 'Seq',
					nodeType: 'InteractiveSequence',
					children: [effect],
				}),
			),
		],
	};
	// The place of object 9 before any effect. It decides about clicks only while no valid
	// animated element exists for the object; otherwise the element itself is asked.
	const interactions = [{ id: '9', x: 900, y: 0, width: 100, height: 100 }];
	const animations = new SlideAnimations(context, root, interactions, {
		createAnimatedElement: (id, title) => {
			const place = { id, title, slideHash: 's', slideWidth: 1000, slideHeight: 1000 };
			const element = new TestElement(place, context);
			element.refreshContent();
			return element;
		},
		playerOf: () => undefined,
	});
	begin(animations);
	return animations;
}

function begin(animations: SlideAnimations): void {
	animations.start({ notifyAnimationsEnd: () => ends++ });
	pass(0.1);
}

const effect = (begin: string | undefined, ...children: AnimationNodeInfo[]): AnimationNodeInfo => ({
	nodeName: 'Par',
	begin,
	children,
});
/**
 * The duration is shorter than a frame, so the change is over almost as soon as it begins.
 */
const show = (targetElement: string, to = 'visible'): AnimationNodeInfo => ({
	nodeName: 'Set',
	targetElement,
	attributeName: 'visibility',
	to,
	dur: '0.01',
});
/**
 * The target is the middle of the object as a fraction of the slide's width: '0.5' leads to 500.
 */
const slide = (targetElement: string, to: string, dur = '1'): AnimationNodeInfo => ({
	nodeName: 'Animate',
	targetElement,
	attributeName: 'x',
	to,
	dur,
});

/** Who shows, and where its middle is. */
function looks(animations: SlideAnimations): string {
	const elements = [...animations.getAnimatedElementMap()];
	return elements
		.filter(([, { state }]) => state.isVisible)
		.map(([id, { state, box }]) => `${id}:${Math.round(box.x + 50 + state.moveX)}`)
		.sort()
		.join(' ');
}

test('people step on and back through effects, and a second show plays as the first', () => {
	const animations = animationsOf([
		effect('OnNext', show('1'), slide('1', '0.5')),
		effect('OnNext', slide('1', 'x+0.1'), slide('2', '0.9', '2')),
	]);
	for (let visit = 0; visit < 2; visit++) {
		expect(looks(animations)).toBe('2:250');
		expect(animations.nextEffect()).toBeDefined();
		pass(0.6);
		// Six frames reach 0.5 seconds into the slide of one second, so object 1 is halfway from
		// 150 to 500.
		expect([looks(animations), [...moving]]).toEqual(['1:325 2:250', ['1']]);
		pass(1);
		animations.nextEffect();
		pass(0.3);
		animations.skipPlaying();
		// In 'x+0.1', x is the object's own place and not where the first effect left it: 0.15 +
		// 0.1 gives 250, though it stood at 500.
		expect([looks(animations), ends, animations.nextEffect()]).toEqual(['1:250 2:900', visit + 1, undefined]);
		animations.rewindEffect();
		expect([looks(animations), animations.currentEffect]).toEqual(['1:500 2:250', 1]);
		animations.rewindEffect();
		expect([looks(animations), animations.hasStarted, moving.size]).toEqual(['2:250', false, 0]);
		// The slide is left in the middle of an effect, so that the second round fails if anything
		// of it survives `end` and `reset`.
		animations.nextEffect();
		pass(0.5);
		animations.end();
		animations.reset();
		begin(animations);
	}
});

test('effects that begin by themselves play with the one that somebody began, and go back with it', () => {
	const animations = animationsOf([
		effect('OnNext', show('1')),
		effect('0.5', show('2')),
		{ ...effect('OnNext', { ...show('3'), id: 'third' }), id: 'last' },
	]);
	const follower = animationsOf([{ ...effect('OnNext', show('1')), id: 'a' }, effect('OnNext', show('2'))]);
	expect(looks(follower)).toBe('');
	animations.nextEffect();
	pass(0.3);
	expect(looks(animations)).toBe('1:150');
	pass(0.6);
	expect(looks(animations)).toBe('1:150 2:250');
	// The second object came by itself and is no step of its own, so one rewind takes both back.
	// The second that passes afterwards shows that neither returns.
	animations.rewindEffect();
	pass(1);
	expect(looks(animations)).toBe('');
});

function clickAt(animations: SlideAnimations, x: number): boolean {
	const source = animations.clickSourceAt({ x, y: 50 });
	if (source) animations.click(source.id);
	return source !== undefined;
}

test('a click on an object begins what waits for it, once, wherever the object has gone', () => {
	const animations = animationsOf(
		[effect('OnNext', slide('9', '0.45'))],
		[effect('9.OnClick', show('1')), effect('9.OnClick+1s', show('2'))],
	);
	animations.nextEffect();
	pass(1.2);
	// Object 9 has moved from 950 to 450, and its old place no longer counts.
	expect(clickAt(animations, 950)).toBe(false);
	expect(clickAt(animations, 450)).toBe(true);
	pass(0.3);
	expect(looks(animations)).toBe('1:150 9:450');
	pass(1);
	expect([looks(animations), clickAt(animations, 450)]).toEqual(['1:150 2:250 9:450', false]);
	// The two effects of the click were noted separately. Only the later one is taken back, which
	// then waits for a click again.
	animations.rewindEffect();
	expect([looks(animations), clickAt(animations, 450)]).toEqual(['1:150 9:450', true]);
	pass(1.2);
	expect(animations.clicked).toEqual(['9', '9']);

	// As who joins the show now, and who was elsewhere.
	animations.playTo({ currentEffect: 1, clicked: ['9'] });
	expect(looks(animations)).toBe('1:150 9:450');
	// The main step has to go, but the clicks came after it, so they are rewound first and then
	// played again. The first click already begins both effects; the second finds nothing waiting.
	animations.playTo({ currentEffect: 0, clicked: ['9', '9'] });
	expect(looks(animations)).toBe('1:150 2:250 9:950');
});

test('a number of steps that nobody can take, as another page may send it, leaves the slide as it is', () => {
	const animations = animationsOf([effect('OnNext', show('1'))]);
	// With nothing started, the count of 0 is still above -1 and -0.5. If `playTo` went by the
	// count alone, it would rewind forever; the throw turns that into a failed test.
	vi.spyOn(animations, 'rewindEffect').mockImplementation(() => {
		throw new Error('There is nothing to take back');
	});
	for (const currentEffect of [-1, -0.5]) animations.playTo({ currentEffect });
	expect(looks(animations)).toBe('');
});

test('one node waits for another, and an endless one ends when people go on', () => {
	const spin: AnimationNodeInfo = {
		nodeName: 'AnimateTransform',
		targetElement: '1',
		transformType: 'rotate',
		by: '90',
		dur: '1',
		repeatCount: 'indefinite',
		accumulate: 'sum',
	};
	const animations = animationsOf([
		effect('OnNext', { ...slide('2', '0.9'), id: 'a' }, { ...show('3'), begin: 'a.EndEvent+0.5s' }, spin),
		effect('OnNext', show('4')),
	]);
	animations.nextEffect();
	pass(1.3);
	// Node a ends after one second and object 3 follows half a second later, so at 1.3 seconds it
	// is still hidden.
	expect(looks(animations)).toBe('1:150 2:900');
	pass(1.3);
	expect(looks(animations)).toBe('1:150 2:900 3:350');
	expect([...animations.getAnimatedElementMap()].find(([id]) => id === '1')![1].state.rotation).toBeCloseTo(
		225,
	);
	// The endless turning still plays, so there is no next effect until `skipPlaying` ends it.
	expect(animations.nextEffect()).toBeUndefined();
	animations.skipPlaying();
	expect([animations.isPlaying, moving.size, animations.nextEffect()]).toEqual([false, 0, expect.anything()]);
});

test('what is malformed leaves its object where it is, and the others play', () => {
	vi.spyOn(console, 'error').mockReturnValue();
	vi.spyOn(console, 'warn').mockReturnValue();
	const animations = animationsOf([
		effect('OnNext', show('1'), { ...slide('1', '0.5'), attributeName: 'constructor' }),
		effect('OnNext', slide('2', 'x+')),
		effect('OnNext', { nodeName: 'AnimateMotion', targetElement: '2', path: 'nowhere', dur: '1' }),
		effect('OnNext', { ...show('3', 'hidden'), begin: 'nobody.EndEvent' }, { nodeName: 'Audio' }),
		effect('OnNext', show('4')),
	]);
	for (let i = 0; i < 4; i++) {
		animations.nextEffect();
		pass(0.2);
		animations.skipPlaying();
	}
	expect([looks(animations), ends]).toEqual(['1:150 2:250 3:350 4:450', 1]);
});

test('each effect on an object is taken back to what was there before it', () => {
	const animations = animationsOf([
		effect(
			'OnNext',
			{ ...show('1'), begin: '0.5' },
			{
				nodeName: 'TransitionFilter',
				targetElement: '1',
				transitionType: 'BarWipe',
				transitionSubType: 'LeftToRight',
				dur: '1',
			},
		),
		effect('OnNext', {
			nodeName: 'AnimateColor',
			targetElement: '1',
			attributeName: 'fillColor',
			to: '#ff0000',
		}),
	]);
	const element = animations.getAnimatedElementMap().get('1')!;
	expect(element.getDrawState()).toEqual({ hidden: true });
	animations.nextEffect();
	pass(0.6);
	// The frame at 0.5 seconds makes the object visible while the wipe, which began at once, is
	// halfway; hence a clip and no `hidden`.
	expect(element.getDrawState()).toEqual({ clip: expect.objectContaining({ frame: [0, 0, 1, 1] }) });
	pass(1);
	expect(element.getDrawState()).toEqual({});
	animations.nextEffect();
	pass(0.2);
	expect(element.getDrawState()).toEqual({ colorOverride: { fill: 'rgb(255,0,0)' } });
	// Takes back the colour only. The object stays visible, as the first effect left it.
	animations.rewindEffect();
	expect(element.getDrawState()).toEqual({});
	animations.rewindEffect();
	expect(element.getDrawState()).toEqual({ hidden: true });
});
