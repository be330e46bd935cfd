/*
 * Plays short scripts of engine answers, permission changes and user requests against
 * ReviewModeMachine, then compares its final state and the tracking commands sent. A script is a
 * string of words, and play() turns each into an event on the map or a call on the machine. Map
 * and sent lines are renewed before each test, so commands don't carry over.
 */
import { beforeEach, expect, test } from 'vitest';
import { addTestLayer, createTestMap, type TestMap } from '../../../test/testMap';
import { ReviewModeMachine } from './ReviewModeMachine';

const record = 'vyx .vyx:TrackChangesInThisView';
const stop = 'vyx .vyx:TrackChanges?TrackChanges:bool=false';

let sent: TestMap['sent'];
let map: TestMap['map'];
beforeEach(() => {
	({ map, sent } = createTestMap({ stateChangeHandler: true }));
	addTestLayer(map);
});

/** What the engine, the user and the map do, in words. */
function play(machine: ReviewModeMachine, steps: string): void {
	const doStep: Record<string, () => void> = {
		records: () => map.fire('commandstatechanged', { commandName: '.vyx:TrackChanges', state: 'true' }),
		rests: () => map.fire('commandstatechanged', { commandName: '.vyx:TrackChanges', state: 'false' }),
		edit: () => map.setPermission('edit'),
		read: () => map.setPermission('readonly'),
		review: () => machine.request(),
		leave: () => machine.leave(),
	};
	for (const step of steps.split(' ')) {
		doStep[step]();
		// The map has its new permission before the machine is told to follow it.
		if (step === 'edit' || step === 'read') machine.followPermission();
	}
}

// In "read review edit records" the request waits as "Requested" and sends nothing while reading;
// "edit" sends the record command, and the engine's "true" makes it "On". Asking alone gets no
// further than "Starting".
test.each([
	['edit records', 'On', []],
	['records edit', 'On', []],
	['edit records rests', 'Off', []],
	['edit rests review', 'Starting', [record]],
	['edit review rests records', 'On', [record]],
	['edit records review', 'On', []],
	['read rests review', 'Requested', []],
	['read review edit records', 'On', [record]],
	['read records review edit', 'On', []],
	['read review leave edit', 'Off', []],
	['read review read', 'Off', []],
	['edit review edit', 'Starting', [record, record]],
	['edit review records leave', 'Off', [record, stop]],
	['edit review leave records', 'On', [record, stop]],
	['edit records read', 'Off', []],
	['edit records read edit', 'On', []],
])('after "%s" reviewing is "%s"', (steps, state, commands) => {
	const machine = new ReviewModeMachine(map, () => {});
	machine.start();
	play(machine, steps);
	expect(machine.state).toBe(state);
	// Other lines sent to the engine don't count here, only those about tracking, in their order.
	expect(sent.filter((line) => String(line).includes('TrackChanges'))).toEqual(commands);
});

test('what the engine has said before counts, and nobody reviews sheets', () => {
	// This machine is never started: it merely lets play() run, so that the later one must find
	// permission and tracking state at its start.
	play(new ReviewModeMachine(map, () => {}), 'edit records');
	const late = new ReviewModeMachine(map, () => {});
	late.start();
	expect(late.state).toBe('On');

	addTestLayer(map, { _docType: 'spreadsheet' });
	const inSheet = new ReviewModeMachine(map, () => {});
	inSheet.start();
	play(inSheet, 'records edit');
	expect(inSheet.state).toBe('Off');
});
