import { writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { promisify } from 'node:util';
import { brotliCompress, gzip } from 'node:zlib';
import { defineConfig, type Plugin } from 'vite';
import { writeIcons } from './icons/writeIcons.ts';
import { writeExtensionPages } from './scripts/writeExtensionPages.ts';

// The page template's placeholders pass through the build untouched, unless they are called %MODE%, %DEV%,
// %PROD%, %BASE_URL% or %VITE_…%: those names are Vite's own.
export default defineConfig({
	// Relative, as the server decides under which path the client's files lie.
	base: './',
	cacheDir: '.vite',
	worker: { format: 'es' },
	plugins: [joinFirstFiles(), preloadClient(), writeIcons(), writeExtensionPages(), compressFiles()],
	// The rest of what markup needs comes from tsconfig.json. Else each element would tell its line of code.
	oxc: { jsx: { development: false } },
	build: {
		target: 'esnext',
		sourcemap: true,
		// What a part is made of is fetched together, and not one after the other.
		modulePreload: { polyfill: false },
		// The page itself asks for all styles. With some of their own, the client would wait for them.
		cssCodeSplit: false,
		// The client itself is a little larger than what Vite warns of. `npm run bench` watches what a start costs.
		chunkSizeWarningLimit: 600,
		rolldownOptions: {
			input: 'vexa.html',
			checks: { pluginTimings: false },
			preserveEntrySignatures: 'allow-extension',
			output: {
				codeSplitting: {
					groups: [
						{
							name: (id) => firstFiles.get(id),
							includeDependenciesRecursively: false,
						},
					],
				},
			},
		},
	},
});

const client = /\/src\/main\.ts$/;
/** What draws texts, which else would be asked for when the server has said that this is one. */
const textDrawing = /\/src\/canvas\/sections\/vector\/texts\/feature\.ts$/;
const slides = /\/src\/(control\/slides\/feature|canvas\/sections\/vector\/slides)\.ts$/;

/**
 * The file for each module that is needed before the first picture. What parts have in common would else lie in dozens of
 * files of its own, and a browser fetches only six at a time.
 */
const firstFiles = new Map<string, string>();

function joinFirstFiles(): Plugin {
	return {
		name: 'join-first-files',
		apply: 'build',
		buildEnd() {
			const all = [...this.getModuleIds()];
			const withImports = (starts: string[]) => {
				const found = new Set(starts);
				// Also what is added on the way is gone through.
				for (const id of found) for (const each of this.getModuleInfo(id)?.importedIds ?? []) found.add(each);
				return found;
			};
			const later = all.filter((id) => !slides.test(id) && this.getModuleInfo(id)?.dynamicImporters.length);
			const neededLater = withImports(later);
			const parts = {
				vexa: /\/src\/initialization\/bootstrap\.ts$/,
				main: client,
				drawing: textDrawing,
				slides,
			};
			for (const [part, start] of Object.entries(parts)) {
				for (const id of withImports(all.filter((id) => start.test(id)))) {
					const isShared = part === 'slides' && neededLater.has(id);
					if (!firstFiles.has(id)) firstFiles.set(id, isShared ? 'shared' : part);
				}
			}
		},
	};
}

/** Has the browser fetch them together with the bootstrap that imports the client, and not after it. */
function preloadClient(): Plugin {
	return {
		name: 'preload-client',
		transformIndexHtml: {
			order: 'post',
			handler(_page, { bundle = {} }) {
				const chunks = Object.values(bundle).filter((file) => file.type === 'chunk');
				const first = chunks.filter(({ moduleIds }) =>
					moduleIds.some((id) => client.test(id) || textDrawing.test(id)),
				);
				const files = new Set(first.map(({ fileName }) => fileName));
				// Also what is added on the way is gone through.
				for (const file of files) {
					for (const imported of chunks.find(({ fileName }) => fileName === file)?.imports ?? [])
						files.add(imported);
				}
				return [...files].map((fileName) => ({
					tag: 'link',
					attrs: { rel: 'modulepreload', crossorigin: true, href: `./${fileName}` },
					injectTo: 'head',
				}));
			},
		},
	};
}

/** What one packet holds comes no sooner for being smaller; most icons do. */
const smallestToCompress = 1000;

/** Writes compressed files beside the others, for the server to send in their place. */
function compressFiles(): Plugin {
	const formats = { br: promisify(brotliCompress), gz: promisify(gzip) };
	return {
		name: 'compress-files',
		apply: 'build',
		async writeBundle({ dir = '' }, bundle) {
			const files = Object.values(bundle).filter(({ fileName }) => /\.(js|css|svg|json)$/.test(fileName));
			await Promise.all(
				files.flatMap((file) => {
					const content = file.type === 'chunk' ? file.code : file.source;
					if (content.length < smallestToCompress) return [];
					return Object.entries(formats).map(async ([ending, compress]) =>
						writeFile(join(dir, `${file.fileName}.${ending}`), await compress(content)),
					);
				}),
			);
		},
	};
}
