/*
 * Checks form controls at three depths: the plain functions in `actions`, a running server with
 * two clients, and the painted tiles. The first test feeds a control and a value to an action and
 * compares the returned fields. The second sends the same kind of action over a connection and
 * reads the change that comes back. The last two work on the sample form, whose ids the second
 * relies on.
 */
import { readFileSync } from 'node:fs';
import { createCanvas } from '@napi-rs/canvas';
import { expect, test } from 'vitest';
import { type CommandState, commandValues, stateChanged } from '../../../src/protocol/commands';
import { vyx } from '../../../src/protocol/input';
import { load, status } from '../../../src/protocol/session';
import { type FormControl, formControlAction } from '../../../src/protocol/vectors/formControls';
import { type VectorPrimitivesDelta, vectorPrimitivesRequest } from '../../../src/protocol/vectors/pages';
import { SlidesDocument } from '../../slides/SlidesDocument';
import { TestClient } from '../../TestClient';
import { TestServer } from '../../TestServer';
import type { ControlFields } from '../fields';
import { actions } from './actions';

// A row has the control as it is, the action with its value, and the fields that should change;
// undefined stands for a value the control doesn't take. "99" with a max of 12 gives "12", and the
// day after 2024-02-28 is the 29th because of the leap year.
test.each<[ControlFields, action: string, value: string, ControlFields | undefined]>([
	[{ kind: 'numericField', max: 12 }, 'text', '1,5', { text: '1.5' }],
	[{ kind: 'numericField', max: 12 }, 'text', '99', { text: '12' }],
	[{ kind: 'numericField', text: '3' }, 'text', '-', undefined],
	[{ kind: 'numericField', text: '3', step: 2 }, 'spin', 'down', { text: '1' }],
	[{ kind: 'currencyField' }, 'text', '€4', { text: '$4.00' }],
	[{ kind: 'dateField' }, 'text', '2/9/2024', { date: '2024-02-09', text: '02/09/2024' }],
	[{ kind: 'dateField' }, 'text', '2/30/2024', undefined],
	[{ kind: 'dateField', date: '2024-02-28' }, 'spin', 'up', { date: '2024-02-29', text: '02/29/2024' }],
	[{ kind: 'timeField' }, 'time', '25:00:00', undefined],
	[{ kind: 'timeField', duration: true }, 'text', '25:00', { time: '25:00:00', text: '25:00' }],
	[{ kind: 'timeField', time: '09:00:00', text: '09:00' }, 'text', '', { time: undefined, text: '' }],
	[{ kind: 'listBox', items: ['a', 'b'] }, 'select', '1,0', undefined],
	[{ kind: 'listBox', items: ['a', 'b'], multiSelection: true }, 'select', '1,0', { selected: [1, 0] }],
	[{ kind: 'listBox', items: ['a', 'b'] }, 'select', '7', undefined],
	[{ kind: 'scrollBar', max: 10 }, 'value', '11', { value: 10 }],
])('%j takes %s "%s" as %j', (control, action, value, expected) => {
	expect(actions.get(action)!(control, value)).toEqual(expected);
});

// Messages have to be awaited in order: the status names the part, which the request for its
// objects needs. Once those have come, the changes that follow answer the actions.
test('each action is answered by a change with its control, and who only reads changes nothing', async () => {
	const server = await TestServer.start();
	const connect = async (parameters = '') => {
		const client = await TestClient.connect(server.address);
		client.send(load.write({ url: `samples/form.slides${parameters}` }));
		const { selectedpart } = await client.next(status);
		client.send(vectorPrimitivesRequest({ partId: String(selectedpart), mode: 0 }));
		// Several answers share the type commandValues, so the one with `objects` is picked out.
		await client.next(commandValues, ({ commandValues }) => 'objects' in (commandValues as object));
		const act = async (id: number, action: string, value = '') => {
			client.send(formControlAction.write({ id, action, value }));
			// Waits for a change and passes over other answers of the same type.
			const isChange = ({ commandValues }: { commandValues: unknown }) =>
				(commandValues as VectorPrimitivesDelta).type === 'vectorprimitivesdelta';
			const { objects } = (await client.next(commandValues, isChange)).commandValues as VectorPrimitivesDelta;
			// Gives pairs of id and first primitive, which for a control is its description.
			return objects.map(({ id, primitives }) => [id, primitives![0]] as [number, FormControl]);
		};
		return { client, act };
	};
	const ada = await connect();
	expect(await ada.act(4, 'text', 'Ada')).toEqual([[4, expect.objectContaining({ text: 'Ada' })]]);
	// The same text a second time changes nothing, yet the client still gets an answer.
	expect(await ada.act(4, 'text', 'Ada')).toEqual([[4, expect.objectContaining({ text: 'Ada' })]]);
	// Of options with the same name, one is chosen.
	const options = await ada.act(29, 'check');
	expect(options.map(([id, { state }]) => [id, state])).toEqual([
		[28, 0],
		[29, 1],
	]);
	const ben = await connect('?permission=readonly');
	// Ben may only read: his text isn't taken, and the answer shows him the control with Ada's.
	// This also proves that both see one document.
	expect(await ben.act(4, 'text', 'Ben')).toEqual([[4, expect.objectContaining({ text: 'Ada' })]]);

	const designMode = 'SwitchControlDesignMode';
	const args = { [designMode]: { type: 'boolean', value: true } };
	ada.client.send(vyx.write({ command: `.vyx:${designMode}`, arguments: args }));
	// Other states may arrive first; just this one, switched on, ends the waiting.
	const isDesignMode = ({ commandName, state }: CommandState) =>
		commandName === `.vyx:${designMode}` && state === 'true';
	await ada.client.next(stateChanged, isDesignMode);
	await server.end();
});

test('tiles show each kind of control', () => {
	const deck = new SlidesDocument('presentation', 'f', readFileSync('samples/form.slides', 'utf8'), () => 1);
	const [slide] = deck.slides;
	// At a scale of 0.1 this canvas has room for 15840 by 8910 twips.
	const context = createCanvas(1584, 891).getContext('2d');
	slide.paint(context, 0.1);
	for (const { fields } of slide.objects.objects) {
		if (!fields.control) continue;
		// Takes width, height and corner straight from the matrix, which fits controls that aren't
		// turned. Divided by 10, twips become pixels of this canvas.
		const [width, , , height, x, y] = fields.transform!.map((twips) => Math.round(twips / 10));
		const { data } = context.getImageData(x, y, width, height);
		// A soft expectation lets the loop go on, so one run names all the kinds that fail. A
		// single value below 200 within the control's rectangle is enough to pass.
		expect
			.soft(
				data.some((value) => value < 200),
				fields.control.kind,
			)
			.toBe(true);
	}
});
