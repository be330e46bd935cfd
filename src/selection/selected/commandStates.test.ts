import { beforeEach, expect, test, vi } from 'vitest';
import { createTestCanvas } from '../../../test/testCanvas';
import { RenderManager } from '../../app/tiles/RenderManager';
import { app } from '../../core/app';
import { ObjectKind, type VectorEntry } from '../../protocol/vectors/pages';
import { GraphicSelection } from '../GraphicSelection';

const [SHAPE, OTHER, GROUP, HELD, PICTURE] = [3, 4, 5, 6, 7];
const entries: VectorEntry[] = [
	{ id: SHAPE, objectKind: ObjectKind.shape },
	{ id: OTHER, objectKind: ObjectKind.text },
	{ id: GROUP, objectKind: ObjectKind.group },
	{ id: HELD, objectKind: ObjectKind.shape, parent: GROUP },
	{ id: PICTURE, objectKind: ObjectKind.picture },
];

let selection: GraphicSelection;
let told: Map<string, string>;
let isDrawnHere: boolean;

beforeEach(() => {
	createTestCanvas();
	told = new Map();
	isDrawnHere = true;
	const objects = new Map(entries.map((entry) => [entry.id, entry]));
	const fire = (_event: string, { commandName, state }: { commandName: string; state: string }) =>
		told.set(commandName.replace('.vyx:', ''), state);
	Object.assign(app, {
		map: { fire, uiManager: {}, _docLayer: {} },
		activeDocument: { activeModes: [0] },
		file: { fileBasedView: false },
	});
	vi.spyOn(RenderManager, 'requestPart').mockReturnValue({ order: [...objects.keys()], objects } as never);
	// Reads the flag at each call, so a test can hand the drawing to the server and back midway.
	vi.spyOn(RenderManager, 'drawsFromObjects').mockImplementation(() => isDrawnHere);
	selection = new GraphicSelection();
});

function enabledFor(...ids: number[]): string[] {
	selection.selectedObjectIDs = ids;
	selection.tellTheStates();
	const asked = [
		'FormatGroup',
		'FormatUngroup',
		'EnterGroup',
		'LeaveGroup',
		'AlignUp',
		'DistributeHorzLeft',
		'Merge',
	];
	// A state that stayed the same isn't fired again: AlignUp, enabled for SHAPE, is still found
	// here for SHAPE and OTHER from the earlier call.
	return asked.filter((name) => told.get(name) === 'enabled');
}

test('commands are offered for what the selected objects are, and how many', () => {
	expect(enabledFor()).toEqual([]);
	expect(enabledFor(SHAPE)).toEqual(['AlignUp']);
	expect(enabledFor(SHAPE, OTHER)).toEqual(['FormatGroup', 'AlignUp', 'Merge']);
	expect(enabledFor(SHAPE, OTHER, PICTURE)).toEqual(['FormatGroup', 'AlignUp', 'DistributeHorzLeft']);
	expect(enabledFor(GROUP)).toEqual(['FormatUngroup', 'EnterGroup', 'AlignUp']);
	expect(enabledFor(HELD)).toEqual(['LeaveGroup', 'AlignUp']);
	told.clear();
	// The same again, and one that hasn't arrived.
	enabledFor(HELD);
	// No entry has the id 99, so tellTheStates returns before it fires anything.
	enabledFor(99);
	expect(told.size).toBe(0);
});

test("the server's word counts where it draws the page, and is told over when the client does again", () => {
	enabledFor(SHAPE, OTHER);
	expect([selection.givesTheState('.vyx:Merge'), selection.givesTheState('.vyx:Bold')]).toEqual([
		true,
		false,
	]);
	isDrawnHere = false;
	// Asking has an effect: while the server draws, givesTheState forgets the state last told for
	// Merge.
	expect(selection.givesTheState('.vyx:Merge')).toBe(false);
	isDrawnHere = true;
	told.clear();
	enabledFor(SHAPE, OTHER);
	// Merge alone is fired, though the selection is the same: its state was forgotten, and the
	// others still match what was told.
	expect([...told]).toEqual([['Merge', 'enabled']]);
});
