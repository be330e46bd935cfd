import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { defineConfig, type Plugin } from 'vite';

const root = import.meta.dirname;

// The pages beside the editor: settings, the server's console, and what frames the editor as a host does. Built together
// with it, its first script would fall into pieces, and each page would load everybody's styles.
export default defineConfig({
	root,
	base: './',
	cacheDir: '../.vite/pages',
	publicDir: false,
	plugins: [cutTables()],
	oxc: { jsx: { development: false } },
	build: {
		target: 'esnext',
		assetsDir: 'pages',
		// The editor's files are there already.
		emptyOutDir: false,
		rolldownOptions: {
			input: readdirSync(root, { recursive: true })
				.map(String)
				.filter((name) => name.endsWith('.html'))
				.map((name) => join(root, name)),
			checks: { pluginTimings: false },
		},
	},
});

/** The tables of the languages have all texts of the editor. Here they are left with those that some page shows. */
function cutTables(): Plugin {
	return {
		name: 'cut-tables',
		generateBundle(_options, bundle) {
			const chunks = Object.values(bundle).filter((file) => file.type === 'chunk');
			const isTable = (file: string | null) => /\/l10n\/.+\.json$/.test(file ?? '');
			const pages = chunks.filter(({ facadeModuleId }) => !isTable(facadeModuleId)).map(({ code }) => code);
			const isShown = (text: string) => pages.some((code) => code.includes(text));
			for (const chunk of chunks) {
				if (!isTable(chunk.facadeModuleId)) continue;
				const table = Object.entries(JSON.parse(readFileSync(chunk.facadeModuleId!, 'utf8')));
				const shown = table.filter(([key]) => key.startsWith('\0') || key.split('\0').every(isShown));
				chunk.code = `export default ${JSON.stringify(Object.fromEntries(shown))};`;
			}
		},
	};
}
