/*
 * Plays the server to ReservedObjectIds: answers are fired on a test map, and the requests sent
 * are counted. Its state is static, so each test starts with a reset one and a new map, on which
 * keepEnough registers its listeners again.
 */
import { beforeEach, expect, test } from 'vitest';
import { createTestMap, type TestMap } from '../../../test/testMap';
import { ReservedObjectIds } from './ReservedObjectIds';

const ASK = 'commandvalues command=.vyx:ReserveObjectIds?Count=50';
const nothing = { first: 0, count: 0 };

let { map, sent }: TestMap = createTestMap();
const answer = (commandValues: unknown) =>
	map.fire('commandvalues', { commandName: '.vyx:ReserveObjectIds', commandValues });
/**
 * Takes the lines out as it counts, so a call tells only what was sent since the last one.
 */
const asked = () => sent.splice(0).filter((line) => line === ASK).length;

beforeEach(() => {
	({ map, sent } = createTestMap());
	Object.assign(ReservedObjectIds, { active: nothing, reserve: nothing, asked: 0, following: false });
});

test('while ids are taken from one set, there is another behind it', () => {
	ReservedObjectIds.keepEnough();
	expect(asked()).toBe(2);
	expect(ReservedObjectIds.take()).toBeUndefined();
	expect(asked()).toBe(0);
	// Others write numbers as texts.
	answer({ first: '1200', count: '50' });
	answer({ first: 1300, count: 50 });
	// Both sets are filled by now, so this one is dropped.
	answer({ first: 1400, count: 50 });
	const taken = Array.from({ length: 50 }, () => ReservedObjectIds.take());
	expect([taken[0], taken[49]]).toEqual([1200, 1249]);
	// The 50th take used up the first set: 1300 has moved up, and one new set is on its way.
	expect({ ...ReservedObjectIds }).toMatchObject({ active: { first: 1300 }, reserve: nothing, asked: 1 });
	expect(asked()).toBe(1);
	expect(ReservedObjectIds.take()).toBe(1300);
});

test('sets that hold no ids are asked for again', () => {
	ReservedObjectIds.keepEnough();
	// Each counts as an answer, so asked falls from 2 to 0 and stops there.
	for (const values of [{ first: 0, count: 50 }, { first: 'x', count: 50 }, undefined]) answer(values);
	expect({ ...ReservedObjectIds }).toMatchObject({ active: nothing, asked: 0 });
	asked();
	ReservedObjectIds.keepEnough();
	expect(asked()).toBe(2);
});

test('ids end with the session that has reserved them, and lost questions are asked again', () => {
	ReservedObjectIds.keepEnough();
	answer({ first: 1200, count: 50 });
	asked();
	map.fire('statusindicator', { statusType: 'reconnected' });
	expect([asked(), ReservedObjectIds.take()]).toEqual([1, 1200]);
	map.fire('viewreplaced');
	// The replaced view only dropped both sets; it is the reconnection that asks for two.
	map.fire('statusindicator', { statusType: 'reconnected' });
	expect([asked(), ReservedObjectIds.take()]).toEqual([2, undefined]);
});
