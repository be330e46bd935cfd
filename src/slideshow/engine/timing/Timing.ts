/** When an effect begins or ends, as the server writes it: after some seconds, with a click, or with another effect. */

import { parseClockValue } from './clockValue';

export const TimingType = {
	Unknown: 0,
	Offset: 1,
	WallClock: 2,
	Indefinite: 3,
	Event: 4,
	SyncBase: 5,
	Media: 6,
} as const;
export type TimingType = (typeof TimingType)[keyof typeof TimingType];

export const EventTrigger = {
	Unknown: 0,
	OnBegin: 1,
	OnEnd: 2,
	/** Another effect begins, or ends. */
	BeginEvent: 3,
	EndEvent: 4,
	OnClick: 5,
	OnDblClick: 6,
	OnMouseEnter: 7,
	OnMouseLeave: 8,
	/** Who presents steps on. */
	OnNext: 9,
	OnPrev: 10,
	Repeat: 11,
} as const;
export type EventTrigger = (typeof EventTrigger)[keyof typeof EventTrigger];

const named = ['BeginEvent', 'EndEvent', 'OnNext', 'OnPrev', 'OnClick'] as const;

export function getEventTriggerType(name: string): EventTrigger {
	const known = named.find((trigger) => trigger === name);
	return known ? EventTrigger[known] : EventTrigger.Unknown;
}

export interface Timing {
	type: TimingType;
	/** Seconds, also before. */
	offset: number;
	/** The shape or effect that it waits for; empty for none. */
	baseId: string;
	trigger: EventTrigger;
}

/** "7.OnClick+1s". What can't be read is of no known type, and nothing begins with it. */
export function parseTiming(description = ''): Timing {
	const text = description.replaceAll(' ', '');
	const timing: Timing = { type: TimingType.Unknown, offset: 0, baseId: '', trigger: EventTrigger.Unknown };
	if (text === 'indefinite') return { ...timing, type: TimingType.Indefinite };
	if (/^[-+]?[\d:.]*[a-z]*$/.test(text)) {
		const seconds = parseClockValue(text.replace(/^[-+]/, ''));
		if (seconds === undefined) return timing;
		return { ...timing, type: TimingType.Offset, offset: text.startsWith('-') ? -seconds : seconds };
	}
	const sign = text.includes('+') ? '+' : '-';
	const [event, offset = ''] = text.split(sign);
	const [first, second] = event.split('.');
	timing.baseId = second === undefined ? '' : first;
	timing.trigger = getEventTriggerType(second ?? first);
	const seconds = parseClockValue(offset);
	if (timing.trigger === EventTrigger.Unknown || seconds === undefined) return timing;
	const isOfEffect = timing.trigger === EventTrigger.BeginEvent || timing.trigger === EventTrigger.EndEvent;
	timing.type = isOfEffect ? TimingType.SyncBase : TimingType.Event;
	timing.offset = sign === '-' && seconds ? -seconds : seconds;
	return timing;
}
