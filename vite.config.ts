import { defineConfig, type Plugin } from 'vite';

// The page template's placeholders pass through the build untouched, unless they are called %MODE%, %DEV%,
// %PROD%, %BASE_URL% or %VITE_…%: those names are Vite's own.
export default defineConfig({
	// Relative, as the server decides under which path the client's files lie.
	base: './',
	cacheDir: '.vite',
	worker: { format: 'es' },
	plugins: [preloadClient()],
	// The rest of what markup needs comes from tsconfig.json. Else each element would tell its line of code.
	oxc: { jsx: { development: false } },
	build: {
		target: 'esnext',
		sourcemap: true,
		modulePreload: false,
		// The page itself asks for all styles. With some of their own, the client would wait for them.
		cssCodeSplit: false,
		rolldownOptions: { input: 'vexa.html' },
	},
});

/** Has the browser fetch the client together with the bootstrap that imports it, and not after it. */
function preloadClient(): Plugin {
	return {
		name: 'preload-client',
		transformIndexHtml: {
			order: 'post',
			handler: (_page, { bundle = {} }) =>
				Object.values(bundle)
					.filter(({ name }) => name === 'main')
					.map(({ fileName }) => ({
						tag: 'link',
						attrs: { rel: 'modulepreload', crossorigin: true, href: `./${fileName}` },
						injectTo: 'head',
					})),
		},
	};
}
