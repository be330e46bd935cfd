import type { AnimationNodeInfo } from '../../protocol/slides/animations';
import type { EventMultiplexer } from './clock/EventMultiplexer';
import type { AnimatedElement } from './elements/AnimatedElement';
import type { SlideShowContext } from './SlideShowContext';
import type { BaseNode } from './timing/BaseNode';

/** Of a video. */
export interface Player {
	playFrom(seconds: number): void;
	/** Pauses it, or goes on. */
	handleClick(): void;
	stop(): void;
}

/** What the effects of one slide share. */
export interface SlideOfEffects {
	readonly context: SlideShowContext;
	readonly eventMultiplexer: EventMultiplexer;
	/** By the ids in their descriptions. */
	readonly nodes: Map<string, BaseNode>;
	/** All effects on a target change the same one. */
	elementFor(info: AnimationNodeInfo): AnimatedElement;
	playerOf(object: string): Player | undefined;
}
