import { defineConfig } from 'vite';

export default defineConfig({
	// Relative, as the server decides under which path the client's files lie.
	base: './',
	cacheDir: '.vite',
	worker: { format: 'es' },
	build: {
		target: 'esnext',
		sourcemap: true,
		rolldownOptions: { input: 'vexa.html' },
	},
});
