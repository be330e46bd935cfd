/** A show that one view presents to the others: its steps, from its page to theirs. */

import { type Importance, sentAs } from '../delivery';
import { excerpt, MessageError, type MessageForm, payloadOf, readJson } from '../forms';

/** The steps of a show that one view presents to the others, with what each says. */
export interface FollowEvents {
	newfollowmepresentation: { viewId?: number };
	slideshowfollowon: { viewId?: number };
	displayslide: { currentSlide?: number };
	effect: Partial<PlayedEffects>;
	skipalleffect: object;
	dispatcheffect: object;
	rewindeffect: object;
	followvideo: FollowedVideo;
	endpresentation: object;
}

/** How far a view is with the effects of its slide. */
export interface PlayedEffects {
	/** Steps of who presents. */
	currentEffect: number;
	/** The objects on which clicks have begun other effects, in their order. */
	clicked?: readonly string[];
}

/** What the leader has done to a video on a slide. */
export interface FollowedVideo {
	slideHash?: string;
	videoId?: number | string;
	playing?: boolean;
	/** Seconds from its beginning. */
	time?: number;
}

const followEvents: ReadonlySet<string> = new Set<keyof FollowEvents>([
	'newfollowmepresentation',
	'slideshowfollowon',
	'displayslide',
	'effect',
	'skipalleffect',
	'dispatcheffect',
	'rewindeffect',
	'followvideo',
	'endpresentation',
]);

export interface FollowStep {
	event: keyof FollowEvents;
	data?: object;
}

/** → Of who presents; ← to the others. It comes from another user's page, so the event is one of the list and no other. */
export const slideShowFollow: MessageForm<FollowStep> = sentAs(importanceOfStep, {
	prefix: 'slideshowfollow',
	write: ({ event, data }) => `slideshowfollow ${event}${data ? ` ${JSON.stringify(data)}` : ''}`,
	read(line) {
		const [, event, json] = /^(\w*)\s*(\{.*)?$/s.exec(payloadOf(line, 'slideshowfollow')) ?? [];
		if (!followEvents.has(event)) throw new MessageError(`No step of a show: ${excerpt(line)}`);
		const data = json ? (readJson(json, 'slideshowfollow') as object) : undefined;
		return { event: event as keyof FollowEvents, data };
	},
});

/** Where a show is, its leader says again when the line is back. That it has begun or ended must arrive. */
function importanceOfStep(line: string): Importance {
	return /^slideshowfollow (newfollowme|end)presentation/.test(line) ? 'view' : 'request';
}
