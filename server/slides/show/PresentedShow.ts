/** A show that one view presents to the others: they get its steps, and who comes later hears where it is. */

import { type FollowStep, slideShowFollow } from '../../../src/protocol/slides/following';
import type { SlidesDocument } from '../SlidesDocument';
import type { SlidesView } from '../SlidesView';

const END: FollowStep = { event: 'endpresentation' };

export class PresentedShow {
	private leader?: SlidesView;
	/** It began while another one presented, of whose end it hears nothing. */
	private hasTakenOver = false;
	/** The slide that shows, and its effects that have played. */
	private readonly kept = new Map<'slide' | 'effects', FollowStep>();
	/** They were in it when their connection was cut, and don't know of its end. */
	private readonly missing = new Set<SlidesView>();

	constructor(private readonly document: SlidesDocument) {}

	/** Who began last presents: steps of others are theirs alone. */
	take(view: SlidesView, step: FollowStep): void {
		const { event } = step;
		if (event === 'newfollowmepresentation') {
			this.hasTakenOver = this.leader !== undefined && this.leader !== view;
			// Whoever began at the same moment doesn't present any more, and hears next who does.
			if (this.hasTakenOver) this.leader!.sendOrKeep(slideShowFollow.write(END), true);
			this.leader = view;
			this.kept.clear();
			this.missing.clear();
			this.sendToOthers({ event, data: { viewId: view.id } });
		} else if (view === this.leader && event === 'endpresentation') {
			this.end();
		} else if (view === this.leader && event !== 'slideshowfollowon') {
			if (event === 'displayslide') {
				this.kept.clear();
				this.kept.set('slide', step);
			} else if (event === 'effect' || event === 'skipalleffect') this.kept.set('effects', step);
			this.sendToOthers(step);
		}
	}

	private end(): void {
		for (const view of this.document.views.values()) if (view.isParked) this.missing.add(view);
		this.sendToOthers(END);
		if (this.hasTakenOver) this.leader?.client.send(slideShowFollow.write(END));
		this.leader = undefined;
		this.kept.clear();
	}

	private sendToOthers(step: FollowStep): void {
		this.leader?.sendToOthers(slideShowFollow.write(step));
	}

	/** The view is gone, and its page won't come back. */
	leave(view: SlidesView): void {
		this.missing.delete(view);
		if (view === this.leader) this.end();
	}

	/** What a view that has just come hears of the one that presents. */
	introduce(view: SlidesView): string[] {
		if (view !== this.leader) return [];
		const begun: FollowStep = { event: 'slideshowfollowon', data: { viewId: view.id } };
		return [...this.kept.values(), begun].map(slideShowFollow.write);
	}

	tellReturned(view: SlidesView): void {
		if (!view.isParked && this.missing.delete(view)) view.client.send(slideShowFollow.write(END));
	}
}
