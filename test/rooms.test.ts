/**
 * Holds the project to its plan: each folder below src/ is a room, and a room takes values only from those
 * below it. Types may come from anywhere, by `import type`.
 */

import { readdirSync, readFileSync } from 'node:fs';
import { join, posix } from 'node:path';
import { type ESTree, parseSync, Visitor } from 'vite';
import { expect, test } from 'vitest';

/**
 * From the ground up. A room may use every room on the lines above its own. Rooms that share a line may use
 * each other, as long as no circle closes, which the lint would tell.
 */
const floors = [
	['core'],
	['geometry'],
	['protocol'],
	['vector'],
	['dom'],
	['app'],
	['canvas', 'layer'],
	['selection'],
	['map'],
	['control'],
	['slideshow', 'slideimport'],
];

/** Rooms that don't follow that order, each with all that it may use. */
const others: Record<string, string[]> = {
	dom: ['core', 'geometry'],
	extensionPages: ['core', 'protocol'],
	initialization: ['core', 'protocol'],
	pages: ['core', 'protocol', 'dom'],
	server: ['protocol', 'geometry', 'vector'],
};

/** How languages are told apart, and count: nothing of the client, so the server may ask them too. */
const forEverybody = ['src/core/pluralRule', 'src/core/tableCode'];

const FEATURES = 'every other one';

/** Folders that get all they need from their callers. */
const withoutApp = ['src/slideshow/context/', 'src/slideshow/engine/', 'src/slideshow/morph/'];

/**
 * The folders of src/control/, and the files beside them, from the ground up. Each may use those on the lines above its
 * own. Those that share a line leave each other alone.
 */
const floorsOfControl = [
	['Control', 'ShortcutsUtil', 'suggestions', 'tooltips'],
	['jsdialog'],
	['color', 'editable', 'emoji'],
	['menus'],
	// They open the menus.
	['toolButtons'],
	['gallery', 'modals'],
	['docks', 'header', 'menubar', 'notices', 'toolbars'],
	// Offers what the classic menus can run.
	['notebookbar'],
	// Names the widgets of all those above.
	['moreWidgets'],
	// What two of them need belongs further down; they reach each other by actions and events.
	[FEATURES],
	['shell'],
];

interface ValueImport {
	from: string;
	dynamic: boolean;
}

function valueImports(file: string, code: string): ValueImport[] {
	const { program, errors } = parseSync(file, code);
	if (errors.length > 0) throw new Error(`${file}: ${errors[0].message}`);
	const found: ValueImport[] = [];
	const add = (source: ESTree.Expression | null, dynamic = false) => {
		if (source?.type === 'Literal' && typeof source.value === 'string') {
			found.push({ from: source.value, dynamic });
		}
	};
	new Visitor({
		// `import { type Name }` still loads the module, so only `import type` is free.
		ImportDeclaration: (node) => node.importKind !== 'type' && add(node.source),
		ExportNamedDeclaration: (node) => node.exportKind !== 'type' && add(node.source),
		ExportAllDeclaration: (node) => node.exportKind !== 'type' && add(node.source),
		ImportExpression: (node) => add(node.source, true),
	}).visit(program);
	return found;
}

/** "map" for src/map/views.ts, "server" for server/main.ts, "main" for src/main.ts. */
function roomOf(path: string): string {
	const [top, ...rest] = path.split('/');
	return top === 'src' ? rest[0].replace(/\.tsx?$/, '') : top;
}

/** "menus" for src/control/menus/entries/lines.ts, "lengths" for src/control/lengths.ts. */
function partOfControl(path: string): string {
	return path.split('/')[2].replace(/\.tsx?$/, '');
}

function floorInControl(part: string): number {
	const floorOf = (name: string) => floorsOfControl.findIndex((parts) => parts.includes(name));
	return floorOf(part) < 0 ? floorOf(FEATURES) : floorOf(part);
}

function mayUse(file: string, { from, dynamic }: ValueImport): boolean {
	if (!from.startsWith('.')) return true;
	const path = posix.join(posix.dirname(file), from);
	if (path === 'src/core/app' && withoutApp.some((folder) => file.startsWith(folder))) return false;
	if (forEverybody.includes(path)) return true;
	const room = roomOf(file);
	const target = roomOf(path);
	if (room === 'control' && target === 'control') {
		const [part, used] = [partOfControl(file), partOfControl(path)];
		return part === used || floorInControl(used) < floorInControl(part);
	}
	if (room === target) return true;
	if (room === 'initialization' && target === 'main') return dynamic;
	if (others[room]) return others[room].includes(target);
	const floor = floors.findIndex((rooms) => rooms.includes(room));
	return floors.slice(0, floor + 1).some((rooms) => rooms.includes(target));
}

/** The value imports of a file that the plan forbids. */
function strayImports(file: string, code: string): string[] {
	return valueImports(file, code)
		.filter((found) => !mayUse(file, found))
		.map(({ from }) => `${file} takes values from ${from}`);
}

test.each([
	['src/app/a.ts', `import { b } from '../core/b';`, true],
	['src/app/a.ts', `import { b } from '../map/b';`, false],
	['src/app/a.ts', `import type { B } from '../map/b';`, true],
	['src/app/a.ts', `import { type B } from '../map/b';`, false],
	['src/app/a.ts', `export * from '../map/b';`, false],
	['src/app/a.ts', `const b = await import('../map/b');`, false],
	['src/app/tiles/a.ts', `import { b } from '../view/b'; import 'zstddec';`, true],
	['src/protocol/a.ts', `import { b } from '../dom/b';`, false],
	['src/map/a.ts', `import { b } from '../main';`, false],
	['src/map/a.tsx', `import { b } from '../control/b'; b(<p>Hello</p>);`, false],
	['src/control/menus/a.ts', `import { b } from '../jsdialog/b'; import { c } from './entries/c';`, true],
	['src/control/menus/entries/a.ts', `import { b } from '../../toolButtons/b';`, false],
	['src/control/menus/a.ts', `import type { B } from '../toolButtons/b';`, true],
	['src/control/newcomer/a.ts', `import { b } from '../notebookbar/b';`, true],
	['src/control/newcomer/a.ts', `import { b } from '../comments/b';`, false],
	['src/control/jsdialog/a.ts', `import { b } from '../moreWidgets';`, false],
	['src/slideshow/context/a.ts', `import { app } from '../../core/app';`, false],
	['src/slideshow/context/a.ts', `import { console } from '../../core/console';`, true],
	['src/initialization/a.ts', `import('../main');`, true],
	['src/initialization/a.ts', `import '../main';`, false],
	['server/a.ts', `import { b } from '../src/protocol/b';`, true],
	['server/a.ts', `import { b } from '../src/core/b';`, false],
])('%s with %s: %s', (file, code, allowed) => {
	expect(strayImports(file, code)).toHaveLength(allowed ? 0 : 1);
});

test('every room takes values only from the rooms below it, and so do the folders of the page', () => {
	const root = join(import.meta.dirname, '..');
	const files = ['src', 'server']
		.flatMap((top) =>
			readdirSync(join(root, top), { recursive: true }).map((name) =>
				posix.join(top, String(name).replaceAll('\\', '/')),
			),
		)
		// The files right in src/ put the parts together and know everyone.
		.filter((file) => /\.tsx?$/.test(file) && !/\.(test|d)\.tsx?$/.test(file) && !/^src\/[^/]+$/.test(file));
	expect(files.length).toBeGreaterThan(0);

	const rooms = new Set([...floors.flat(), ...Object.keys(others)]);
	expect(files.filter((file) => !rooms.has(roomOf(file)))).toEqual([]);
	expect(files.flatMap((file) => strayImports(file, readFileSync(join(root, file), 'utf8')))).toEqual([]);
});
