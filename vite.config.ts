import { defineConfig } from 'vite';

// The page template's placeholders pass through the build untouched, unless they are called %MODE%, %DEV%,
// %PROD%, %BASE_URL% or %VITE_…%: those names are Vite's own.
export default defineConfig({
	// Relative, as the server decides under which path the client's files lie.
	base: './',
	cacheDir: '.vite',
	worker: { format: 'es' },
	build: {
		target: 'esnext',
		sourcemap: true,
		modulePreload: { polyfill: false },
		rolldownOptions: { input: 'vexa.html' },
	},
});
