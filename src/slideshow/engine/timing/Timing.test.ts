/*
 * Runs parseTiming over a table of texts and compares the whole result, so fields that should have
 * kept their defaults are checked too.
 */
import { expect, test } from 'vitest';
import { EventTrigger, parseTiming, TimingType } from './Timing';

// A text whose offset can't be read is Unknown with offset 0, yet keeps the baseId and trigger
// found before it, as "id7.OnClick+x" does.
test.each<[string, keyof typeof TimingType, number, string?, (keyof typeof EventTrigger)?]>([
	['', 'Offset', 0],
	['indefinite', 'Indefinite', 0],
	['2.5s', 'Offset', 2.5],
	['-0.5', 'Offset', -0.5],
	['+01:30', 'Offset', 90],
	['1:00:00.25', 'Offset', 3600.25],
	['250ms', 'Offset', 0.25],
	['OnNext', 'Event', 0, '', 'OnNext'],
	['OnNext + 1s', 'Event', 1, '', 'OnNext'],
	['7.OnClick', 'Event', 0, '7', 'OnClick'],
	['id7.EndEvent-2', 'SyncBase', -2, 'id7', 'EndEvent'],
	['id7.OnClick+x', 'Unknown', 0, 'id7', 'OnClick'],
	['id7.EndEvent+1-2', 'Unknown', 0, 'id7', 'EndEvent'],
	['Indefinite', 'Unknown', 0],
	['00:90', 'Unknown', 0],
	['1:5:00', 'Unknown', 0],
	['5.s', 'Unknown', 0],
])('"%s" is a time of the kind %s', (text, type, offset, baseId = '', trigger = 'Unknown') => {
	expect(parseTiming(text)).toEqual({
		type: TimingType[type],
		offset,
		baseId,
		trigger: EventTrigger[trigger],
	});
});
