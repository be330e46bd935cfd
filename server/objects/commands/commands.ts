/**
 * The commands that go to the selected objects. Many of them do something with a text as well: they are the text's while
 * somebody writes, or has nothing selected.
 */

import { vyxShortcutsDocType, vyxShortcutsMap } from '../../../src/protocol/shortcuts';
import { clipboardIn } from '../../messages/arguments';
import { codeOf } from '../../messages/shortcuts';
import type { SlidesView } from '../../slides/SlidesView';
import { pasteSlides } from '../../slides/slideClipboard';
import type { ObjectsView } from '../ObjectsView';
import { alignmentCommands } from './alignment';
import { chartCommands } from './charts';
import { clipboardCommands, pasteObjects, pasteWhole } from './clipboard';
import { combiningCommands } from './combining';
import { conversionCommands } from './conversions';
import { dialogCommands, linkCommands } from './dialogs';
import { groupCommands } from './groups';
import { handleCommands } from './handles';
import { lookCommands } from './looks';
import type { ObjectCommands } from './ObjectCommand';
import { orderCommands } from './order';
import { allSelectedIn, selectedIn } from './selected';
import { transformCommands } from './transforms';

/** What only objects have. */
const objectsAlone: ObjectCommands = {
	...orderCommands,
	...alignmentCommands,
	...groupCommands,
	...transformCommands,
	...lookCommands,
	...conversionCommands,
	...combiningCommands,
	...dialogCommands,
	...handleCommands,
	...chartCommands,
};

const commands: ObjectCommands = { ...objectsAlone, ...clipboardCommands, ...linkCommands };

type Run<Viewed> = (view: Viewed, args?: unknown) => unknown;
type Rows<Viewed> = readonly (readonly [name: string, run: Run<Viewed>])[];

/** `others` are the commands that the document has for texts, cells and pages. */
export function commandsForSelected<Viewed extends ObjectsView>(others: Rows<Viewed>): Rows<Viewed> {
	const known = new Map(others);
	return Object.entries(commands).map(([name, command]) => {
		const commandName = `.vyx:${name}`;
		const other = known.get(commandName);
		const run: Run<Viewed> = (view, args) => {
			const selected = name in objectsAlone ? allSelectedIn(view) : selectedIn(view);
			if (selected && selected.objects.length >= (command.least ?? 1)) return command.run(selected, args);
			return other ? other(view, args) : false;
		};
		return [commandName, run];
	});
}

/** On slides. */
export function objectCommands(others: Rows<SlidesView>): Rows<SlidesView> {
	const known = new Map(others);
	return [
		...commandsForSelected(others),
		[
			'.vyx:SelectAll',
			(view, args) => {
				if (view.isWriting || !view.objectSelection.selectAll()) known.get('.vyx:SelectAll')?.(view, args);
			},
		],
		[
			'.vyx:Paste',
			(view, args) => {
				// What was copied last is there alone.
				const { copied, copiedObjects, copiedSlides } = view;
				if (!copied.length && copiedObjects.length) return pasteObjects(view, copiedObjects);
				if (!copied.length && copiedSlides.length) return pasteSlides(view, copiedSlides);
				if (!copied.length && pasteWhole(view, clipboardIn(args)?.content ?? '')) return true;
				return known.get('.vyx:Paste')?.(view, args);
			},
		],
	];
}

/** The keys that the client's menus show beside them. */
const shortcuts: Record<string, string> = { ...vyxShortcutsMap, ...vyxShortcutsDocType.presentation };
const byKey = new Map(
	Object.entries(objectsAlone).map(([name, command]) => [codeOf(shortcuts[`.vyx:${name}`]), command]),
);

/** Whether a key was one for the selected objects. */
export function pressForObjects(view: ObjectsView, key: number): boolean {
	const command = byKey.get(key);
	const selected = command && selectedIn(view);
	if (!selected || selected.objects.length < (command.least ?? 1)) return false;
	command.run(selected);
	return true;
}

/** Which of them can be used now. */
export function objectStates(view: ObjectsView): Record<string, string> {
	const selected = allSelectedIn(view);
	const states = Object.entries(objectsAlone).map(([name, { least = 1, state }]) => {
		const isUsable = selected !== undefined && selected.objects.length >= least;
		return [`.vyx:${name}`, isUsable ? (state?.(selected) ?? 'enabled') : 'disabled'];
	});
	return Object.fromEntries(states);
}
