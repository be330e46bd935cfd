/** All texts that the client looks up in its translation tables, with the lines of code that show them. */

import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { type ESTree, parseSync, Visitor } from 'vite';
import type { Labels } from '../../src/app/commandTexts/commandLabels.ts';
import { commonLabels } from '../../src/app/commandTexts/commonLabels.ts';
import { shapeLabels } from '../../src/app/commandTexts/shapeLabels.ts';
import { presentationLabels, spreadsheetLabels, textLabels } from '../../src/app/commandTexts/typeLabels.ts';
import { names } from './names.ts';

export interface Text {
	/** As in the tables: a counted text has "\0" between its two English forms. */
	key: string;
	/** Where people meet it: "homeTab.ts:12" and the line of code. */
	places: string[];
}

export const root = fileURLToPath(new URL('../..', import.meta.url));

/** Who looks up what is written elsewhere, and where that is. Whatever else does so would never be translated. */
const sources = new Map([
	['src/app/commandTexts/commandLabels.ts', 'the labels beside it'],
	['src/control/ShortcutsUtil.ts', 'labels of its callers'],
	['src/control/menubar/liveMenus.ts', '`namesOfServers`'],
	['src/control/menus/Styles.ts', '`layout` there'],
	['src/control/notices/notices.ts', 'the page that frames the editor, which translates it'],
	['src/control/toolbars/statusItems.ts', '`names`'],
	['src/map/dialogs/WelcomeHandler.ts', 'the welcome page'],
	['src/map/view/commandStates.ts', '`names`'],
]);

/** Page styles. */
const namesOfServers = ['Default Page Style'];

/** Where menus and bars name the commands whose labels they show. People see these most. */
const bars =
	/^src\/control\/(menubar\/definitions\/\w+Menus|(notebookbar|menus|contextMenu|toolbars|phone)\/)/;

/** In the order in which the code has them, a menu after the other, and names last. `faults` can't be found in the code. */
export function findTexts(): { texts: Text[]; faults: string[] } {
	const found = new Map<string, Text>();
	const add = (key: string, place?: string) => {
		const text = found.get(key) ?? { key, places: [] };
		if (place && !text.places.includes(place)) text.places.push(place);
		found.set(key, text);
	};
	const labels = labelsOfCommands();
	const faults: string[] = [];

	for (const file of sourceFiles()) {
		const code = readFileSync(join(root, file), 'utf8');
		const translates = /import \{[^}]*\b_n?\b[^}]*\} from '[./]+core\/translate'/.test(code);
		if (!translates && !bars.test(file)) continue;
		const placeOf = ({ start }: ESTree.Node) => {
			const before = code.slice(0, start).split('\n');
			const line = code.split('\n')[before.length - 1].trim();
			return `${file.split('/').pop()}:${before.length} ${line}`;
		};
		const written = new Set<ESTree.Node>();
		new Visitor({
			CallExpression(call) {
				const called = call.callee.type === 'Identifier' ? call.callee.name : '';
				if (called === 'layout' && file.endsWith('/Styles.ts'))
					add(textOf(call.arguments[1])!, placeOf(call));
				if (!translates || !/^_n?$/.test(called)) return;
				const parts = call.arguments.slice(0, called === '_' ? 1 : 2);
				for (const part of parts) written.add(part);
				const texts = parts.map(textOf);
				if (!texts.includes(undefined)) add(texts.join('\0'), placeOf(call));
				else if (!sources.has(file)) faults.push(`${file}: ${placeOf(call)}`);
			},
			Literal(node) {
				if (!bars.test(file) || typeof node.value !== 'string' || written.has(node)) return;
				const command = node.value.replace(/^\.vyx:/, '').split('?')[0];
				for (const label of labels.get(command) ?? []) add(label, placeOf(node));
			},
		}).visit(parseSync(file, code).program);
	}

	for (const [command, texts] of labels) {
		for (const text of texts) if (!found.has(text)) add(text, `command ${command}`);
	}
	const welcomePage = readFileSync(join(root, 'public/welcome/welcome.html'), 'utf8');
	for (const [, text] of welcomePage.matchAll(/<(?:h1|p|button)\b[^>]*>([^<]+)</g)) add(text, 'welcome.html');
	for (const name of namesOfServers) add(name, 'a page style');
	const isName = ({ key }: Text) => Number(names.has(key));
	for (const name of names.keys()) add(name);
	return { texts: [...found.values()].sort((a, b) => isName(a) - isName(b)), faults };
}

function sourceFiles(): string[] {
	const files = readdirSync(join(root, 'src'), { recursive: true })
		.map((name) => `src/${String(name).replaceAll('\\', '/')}`)
		.filter((file) => /\.tsx?$/.test(file) && !/\.(test|d|fixture)\.tsx?$/.test(file));
	const rank = (file: string) => (bars.test(file) ? 0 : file.startsWith('src/control/') ? 1 : 2);
	return files.sort((a, b) => rank(a) - rank(b) || (a < b ? -1 : 1));
}

/** Without the marks of access keys, as they are looked up. */
function labelsOfCommands(): Map<string, Set<string>> {
	const tables: Labels[] = [commonLabels, shapeLabels, textLabels, spreadsheetLabels, presentationLabels];
	const labels = new Map<string, Set<string>>();
	for (const [command, texts] of tables.flatMap((table) => Object.entries(table))) {
		const all = labels.get(command) ?? new Set();
		for (const text of [texts].flat()) all.add(text.replace('~', ''));
		labels.set(command, all);
	}
	return labels;
}

function textOf(node?: ESTree.Node): string | undefined {
	if (node?.type === 'Literal' && typeof node.value === 'string') return node.value;
	if (node?.type === 'TemplateLiteral' && node.expressions.length === 0)
		return node.quasis[0].value.cooked ?? undefined;
}
