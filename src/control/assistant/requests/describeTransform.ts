/** Says what a change of slides will do, counted from the commands themselves: the model may describe less than it does. */

import { _, _n } from '../../../core/translate';

/** In the order in which they are told. */
const phrases: [commands: string[], phrase: (count: number) => string][] = [
	[
		['InsertMasterSlide', 'InsertMasterSlideByName'],
		(count) => _n('insert %n slide', 'insert %n slides', count),
	],
	[['DeleteSlide'], (count) => _n('delete %n slide', 'delete %n slides', count)],
	[['DuplicateSlide'], (count) => _n('duplicate %n slide', 'duplicate %n slides', count)],
	[['MoveSlide'], (count) => _n('move %n slide', 'move %n slides', count)],
	[['RenameSlide'], (count) => _n('rename %n slide', 'rename %n slides', count)],
	[['ChangeLayout', 'ChangeLayoutByName'], (count) => _n('change %n layout', 'change %n layouts', count)],
	[['SetText'], (count) => _n('set text in %n place', 'set text in %n places', count)],
	[['EditTextObject'], (count) => _n('format text in %n place', 'format text in %n places', count)],
	[['GenerateImage'], (count) => _n('generate %n image', 'generate %n images', count)],
	[['VyxCommand'], (count) => _n('run %n document command', 'run %n document commands', count)],
];

/** Steps that change nothing, and that of the template, which has its own phrase. */
const silent = ['JumpToSlide', 'JumpToSlideByName', 'MarkObject', 'UnMarkObject', 'ApplyTemplate'];

/** Nothing when there is no change that could be counted. */
export function describeTransform(transformJson = ''): string | undefined {
	const counts = new Map<string, number>();
	let template: string | undefined;
	for (const command of commandsIn(transformJson)) {
		for (const [key, value] of Object.entries(command)) {
			const [name] = key.split('.');
			counts.set(name, (counts.get(name) ?? 0) + 1);
			if (name === 'ApplyTemplate' && typeof value === 'string') template = value;
		}
	}
	const known = phrases.flatMap(([names, phrase]) => {
		const count = names.reduce((sum, name) => sum + (counts.get(name) ?? 0), 0);
		return count ? phrase(count) : [];
	});
	const named = new Set([...phrases.flatMap(([names]) => names), ...silent]);
	const others = [...counts].filter(([name]) => !named.has(name));
	const rest = others.map(([name, count]) =>
		_n('run %n %1 command', 'run %n %1 commands', count).replace('%1', () => name),
	);
	const all = [...known, ...rest];
	if (template !== undefined) all.push(_("apply the design template '%1'").replace('%1', () => template!));
	return all.length ? _('This will: %1.').replace('%1', () => all.join(', ')) : undefined;
}

function commandsIn(json: string): object[] {
	try {
		const list = JSON.parse(json)?.Transforms?.SlideCommands;
		return Array.isArray(list) ? list.filter((command) => command && typeof command === 'object') : [];
	} catch {
		return [];
	}
}
