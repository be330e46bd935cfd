/**
 * The effects of a slide that people step through, or that begin with clicks on its objects. Each child is one effect, which
 * can be played to its end at once, and taken back.
 */

import { playToTheEnd } from '../SlideShowContext';
import type { BaseNode } from './BaseNode';
import { SequentialTimeContainer } from './SequentialTimeContainer';

export interface EffectListener {
	/** Somebody has begun it, by a step or a click. */
	notifyEffectStart(sequence: EffectSequence, effect: BaseNode): void;
	notifySequenceEnd(sequence: EffectSequence): void;
}

export class EffectSequence extends SequentialTimeContainer {
	listener?: EffectListener;
	/** A step is being made. No effect begins until it is done. */
	private isStepping = false;

	get playing(): BaseNode | undefined {
		return this.children.find(({ state }) => state === 'Active');
	}

	/** The effect that waits for somebody to step on. */
	get next(): BaseNode | undefined {
		return this.children.find(({ state, isStep }) => state === 'Resolved' && isStep);
	}

	/** To its end. What begins behind it by itself begins as usual. */
	skipEffect(): void {
		const { playing } = this;
		if (!playing) return;
		this.whileStepping(() => {
			playToTheEnd(this.slide.context);
			playing.deactivate();
		});
		this.goOn();
	}

	/** It waits for its beginning again, and what came behind it is as if it had never been. */
	rewindTo(effect: BaseNode): void {
		const undone = this.children.slice(this.children.indexOf(effect)).reverse();
		this.whileStepping(() =>
			this.slide.eventMultiplexer.mute(() => {
				for (const child of undone) {
					child.end();
					child.removeEffect();
					child.init();
					this.finished.delete(child);
				}
			}),
		);
		// It may have been over, and will be once more.
		if (this.isOver) this.state = 'Active';
		effect.resolve();
	}

	private whileStepping(run: () => void): void {
		this.isStepping = true;
		try {
			run();
		} finally {
			this.isStepping = false;
		}
	}

	protected override goOn(): void {
		if (!this.isStepping) super.goOn();
	}

	override notifyActivated(child: BaseNode): void {
		if (child.isStep || child.isInteractive) this.listener?.notifyEffectStart(this, child);
	}

	protected override onStop(state: 'Frozen' | 'Ended'): void {
		super.onStop(state);
		this.listener?.notifySequenceEnd(this);
	}
}
