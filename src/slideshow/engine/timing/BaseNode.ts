/**
 * A node of a slide's effects. It is resolved when its turn has come, waits for what its description names, is active until
 * its time is over or somebody ends it, and can be taken back. What it does meanwhile is told by the classes below this one.
 */

import type { AnimationNodeInfo } from '../../../protocol/slides/animations';
import { DelayEvent } from '../clock/events';
import type { AnimatedElement } from '../elements/AnimatedElement';
import type { SlideOfEffects } from '../SlideOfEffects';
import type { BaseContainerNode } from './BaseContainerNode';
import { Duration } from './clockValue';
import { type FillMode, mayFollow, type NodeState, type RestartMode } from './nodeStates';
import { EventTrigger, parseTiming, type Timing } from './Timing';
import { waitForBegin } from './waitForBegin';

const fillModes: readonly string[] = ['Remove', 'Freeze', 'Hold', 'Transition'] satisfies FillMode[];
const restartModes: readonly string[] = ['Always', 'WhenNotActive', 'Never'] satisfies RestartMode[];

export abstract class BaseNode {
	private static lastId = 0;
	readonly id = ++BaseNode.lastId;
	state: NodeState = 'Unresolved';
	readonly begin: Timing;
	protected readonly duration: Duration;
	readonly fillMode: FillMode;
	readonly restartMode: RestartMode;
	private readonly activation: DelayEvent;
	private deactivation?: DelayEvent;
	/** The states to which the node is on its way. */
	private readonly nextStates = new Set<NodeState>();

	constructor(
		readonly info: AnimationNodeInfo,
		readonly parent: BaseContainerNode | undefined,
		protected readonly slide: SlideOfEffects,
	) {
		this.begin = parseTiming(info.begin);
		this.duration = new Duration(info.dur);
		this.fillMode = fillModeOf(info, parent, this.duration);
		this.restartMode = restartModes.includes(info.restart ?? '')
			? (info.restart as RestartMode)
			: (parent?.restartMode ?? 'Always');
		this.activation = new DelayEvent(() => this.activate(), Math.max(0, this.begin.offset));
	}

	/** The node waits for who presents to step on. */
	get isStep(): boolean {
		return this.begin.trigger === EventTrigger.OnNext;
	}

	/** The node waits for a click on an object. */
	get isInteractive(): boolean {
		return this.begin.trigger === EventTrigger.OnClick;
	}

	/** Back to the beginning, whatever it has done. */
	init(): void {
		this.activation.dispose();
		this.deactivation?.dispose();
		this.state = 'Unresolved';
	}

	/** From now on it waits for its beginning. */
	resolve(): boolean {
		if (!this.change('Resolved', () => {})) return false;
		this.activation.charge();
		waitForBegin(this.begin, this.activation, this.slide);
		return true;
	}

	activate(): void {
		if (!this.change('Active', () => this.onActivate())) return;
		this.parent?.notifyActivated(this);
		this.slide.eventMultiplexer.notifyEvent(EventTrigger.BeginEvent, this.id);
	}

	/** Its time is over. */
	deactivate(): void {
		if (this.isOver || this.nextStates.has('Frozen') || this.nextStates.has('Ended')) return;
		if (mayFollow(this.state, 'Frozen', this)) this.stopAs('Frozen');
		else this.end();
	}

	/** The effect stops, wherever it is. */
	end(): void {
		if (this.state !== 'Ended' && !this.nextStates.has('Ended')) this.stopAs('Ended');
	}

	private stopAs(state: 'Frozen' | 'Ended'): void {
		const wasActive = this.state === 'Active';
		const wasOver = this.isOver || this.nextStates.has('Frozen');
		this.change(state, () => this.onStop(state), true);
		this.activation.dispose();
		this.deactivation?.dispose();
		if (wasOver) return;
		this.parent?.notifyDeactivating(this);
		if (wasActive) this.slide.eventMultiplexer.notifyEvent(EventTrigger.EndEvent, this.id);
	}

	get isOver(): boolean {
		return this.state === 'Frozen' || this.state === 'Ended';
	}

	/** Whether it went there. What it does on its way can't lead there once more. */
	private change(state: NodeState, run: () => void, isForced = false): boolean {
		if (this.nextStates.has(state) || !(isForced || mayFollow(this.state, state, this))) return false;
		this.nextStates.add(state);
		try {
			run();
		} finally {
			this.state = state;
			this.nextStates.delete(state);
		}
		return true;
	}

	/** One without a duration ends with what it does. */
	protected scheduleDeactivation(seconds = this.duration.isValue() ? this.duration.getValue() : undefined) {
		if (seconds === undefined) return;
		this.deactivation?.dispose();
		this.deactivation = new DelayEvent(() => this.deactivate(), seconds);
		this.slide.context.timerEventQueue.addEvent(this.deactivation);
	}

	protected abstract onActivate(): void;
	protected abstract onStop(state: 'Frozen' | 'Ended'): void;
	/** All is as it was before. */
	abstract removeEffect(): void;

	/** The first node that shows or hides an object says whether it is there before. */
	tellOfVisibility(): void {}

	/** What it changes; of a group of effects, what the first of them does. */
	getTargetAnimatedElement(): AnimatedElement | undefined {
		return undefined;
	}
}

/** What nobody says comes from the parent. */
function fillModeOf(
	{ fill = '', end, repeatCount = '1' }: AnimationNodeInfo,
	parent: BaseNode | undefined,
	duration: Duration,
): FillMode {
	if (fillModes.includes(fill)) return fill as FillMode;
	if (parent && fill !== 'Auto') return parent.fillMode;
	const isLimited = end !== undefined || Number.parseFloat(repeatCount) !== 1 || duration.isValue();
	return isLimited ? 'Remove' : 'Freeze';
}
