import { readdirSync } from 'node:fs';
import { join } from 'node:path';
import { defineConfig } from 'vite';

const root = import.meta.dirname;

// The pages beside the editor: settings, the server's console, and what frames the editor as a host does. Built together
// with it, its first script would fall into pieces, and each page would load everybody's styles.
export default defineConfig({
	root,
	base: './',
	cacheDir: '../.vite/pages',
	publicDir: false,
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
