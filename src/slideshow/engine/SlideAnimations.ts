/**
 * The effects of one slide. They begin anew each time that the slide is shown; who presents steps through them, on and back.
 */

import type { XY } from '../../geometry/XY';
import type { AnimationNodeInfo, SlideInteraction } from '../../protocol/slides/animations';
import type { PlayedEffects } from '../../protocol/slides/following';
import { EventMultiplexer } from './clock/EventMultiplexer';
import { createAnimationTree } from './createAnimationTree';
import { type AnimatedElement, type Box, isIn } from './elements/AnimatedElement';
import type { Player, SlideOfEffects } from './SlideOfEffects';
import { playToTheEnd, type SlideShowContext } from './SlideShowContext';
import { BaseContainerNode } from './timing/BaseContainerNode';
import type { BaseNode } from './timing/BaseNode';
import { type EffectListener, EffectSequence } from './timing/EffectSequence';
import { EventTrigger } from './timing/Timing';

/** Where a slide has what its effects change. */
export interface SlideContent {
	/** Target and title: by its own id, or that of an object, "_" and the number of a paragraph. */
	createAnimatedElement(target: string, title: string): AnimatedElement;
	playerOf(object: string): Player | undefined;
}

/** Who shows the slide. */
export interface EffectWatcher {
	/** The main sequence is over. */
	notifyAnimationsEnd(): void;
}

interface StartedEffect {
	sequence: EffectSequence;
	effect: BaseNode;
}

export class SlideAnimations implements SlideOfEffects, EffectListener {
	readonly eventMultiplexer: EventMultiplexer;
	readonly nodes = new Map<string, BaseNode>();
	private readonly animatedElements = new Map<string, AnimatedElement>();
	private readonly root?: BaseNode;
	private readonly sequences: readonly EffectSequence[];
	/** The effects that somebody has begun since the slide came, in their order. */
	private started: StartedEffect[] = [];
	private watcher?: EffectWatcher;

	constructor(
		readonly context: SlideShowContext,
		description: AnimationNodeInfo,
		private readonly interactions: readonly SlideInteraction[],
		private readonly content: SlideContent,
	) {
		this.eventMultiplexer = new EventMultiplexer(context.timerEventQueue);
		this.root = createAnimationTree(description, this);
		const nodes = this.root ? withThoseBelow(this.root) : [];
		for (const node of nodes) node.tellOfVisibility();
		this.sequences = nodes.filter((node) => node instanceof EffectSequence);
		for (const sequence of this.sequences) sequence.listener = this;
		for (const element of this.animatedElements.values()) element.resetProperties();
	}

	// --- For the effects

	elementFor({ targetElement, title = '' }: AnimationNodeInfo): AnimatedElement {
		if (!targetElement) throw new Error('An effect has no target');
		const known = this.animatedElements.get(targetElement);
		const element = known ?? this.content.createAnimatedElement(targetElement, title);
		this.animatedElements.set(targetElement, element);
		return element;
	}

	playerOf(object: string): Player | undefined {
		return this.content.playerOf(object);
	}

	// --- For who draws the slide

	getAnimatedElementMap(): ReadonlyMap<string, AnimatedElement> {
		return this.animatedElements;
	}

	// --- For who shows it

	/** The slide is there. */
	start(watcher: EffectWatcher): void {
		this.watcher = watcher;
		this.started = [];
		for (const element of this.animatedElements.values()) if (!element.isValid()) element.refreshContent();
		this.reset();
		if (!this.root) {
			watcher.notifyAnimationsEnd();
			return;
		}
		this.root.init();
		this.root.resolve();
	}

	/** It is left. Nothing moves any more, and it looks as it does now until it is reset. */
	end(): void {
		this.watcher = undefined;
		this.context.timerEventQueue.clear();
		this.context.activityQueue.clear();
	}

	/** Puts the slide back to how it is before all of its effects. */
	reset(): void {
		for (const element of this.animatedElements.values()) element.resetProperties();
	}

	private get main(): EffectSequence | undefined {
		return this.sequences.find(({ info }) => info.nodeType === 'MainSequence');
	}

	/** How many steps of who presents there have been. */
	get currentEffect(): number {
		return this.started.filter(({ effect }) => effect.isStep).length;
	}

	/** The objects on which clicks have begun something, in their order. */
	get clicked(): string[] {
		return this.started.filter(({ effect }) => effect.isInteractive).map(({ effect }) => effect.begin.baseId);
	}

	get isPlaying(): boolean {
		return this.sequences.some(({ playing }) => playing !== undefined);
	}

	get hasStarted(): boolean {
		return this.started.length > 0;
	}

	/** Begins the next effect. Nothing when there is none left. */
	nextEffect(): BaseNode | undefined {
		const next = this.main?.next;
		next?.activate();
		return next;
	}

	/** As after these steps and clicks, with all that has begun by itself meanwhile. */
	playTo({ currentEffect, clicked = [] }: PlayedEffects): void {
		const isMore = () =>
			this.currentEffect > currentEffect || this.clicked.some((source, at) => source !== clicked[at]);
		while (this.hasStarted && isMore()) this.rewindEffect();
		while (this.currentEffect < currentEffect) {
			playToTheEnd(this.context);
			if (!this.nextEffect()) break;
		}
		playToTheEnd(this.context);
		for (const source of clicked.slice(this.clicked.length)) {
			this.click(source);
			playToTheEnd(this.context);
		}
	}

	skipPlaying(): void {
		for (const sequence of this.sequences) sequence.skipEffect();
	}

	/** What plays, and all that came after it; else the last one. Nothing when there is none. */
	rewindEffect(): void {
		const playing = this.started.findIndex(({ effect }) => effect.state === 'Active');
		const undone = this.started.splice(playing < 0 ? -1 : playing);
		for (const { sequence, effect } of undone.reverse()) sequence.rewindTo(effect);
	}

	// --- Clicks

	click(source: string): void {
		this.eventMultiplexer.notifyEvent(EventTrigger.OnClick, source);
	}

	/** For which an effect waits. */
	clickSourceAt(point: XY): SlideInteraction | undefined {
		return this.interactions.findLast(
			({ id, ...box }) =>
				this.eventMultiplexer.hasChargedEvent(EventTrigger.OnClick, id) && this.covers(id, box, point),
		);
	}

	/** Where the object shows now, with what effects have made of it. */
	covers(object: string, box: Box, point: XY): boolean {
		const element = this.animatedElements.get(object);
		return element?.isValid() ? element.covers(point) : isIn(box, point);
	}

	// --- What the sequences tell

	notifyEffectStart(sequence: EffectSequence, effect: BaseNode): void {
		this.started.push({ sequence, effect });
	}

	notifySequenceEnd(sequence: EffectSequence): void {
		if (sequence === this.main) this.watcher?.notifyAnimationsEnd();
	}
}

function withThoseBelow(node: BaseNode): BaseNode[] {
	return [node, ...(node instanceof BaseContainerNode ? node.children.flatMap(withThoseBelow) : [])];
}
