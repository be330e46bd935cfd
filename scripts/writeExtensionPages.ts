/** Builds what pages of extensions load into one plain script each: in their sandbox they can load no modules. */

import { fileURLToPath } from 'node:url';
import { build, type Plugin, type Rolldown } from 'vite';

/**
 * The output name below `extensions/`, and the entry it is built from, relative to this module.
 */
const scripts = {
	'vexa.js': '../src/extensionPages/kit/vexa.ts',
	'gas-shim.js': '../src/extensionPages/addOns/gasShim.ts',
	'gas-wrapper.js': '../src/extensionPages/addOns/gasWrapper.ts',
};

export function writeExtensionPages(): Plugin {
	return {
		name: 'write-extension-pages',
		apply: 'build',
		async generateBundle() {
			const written = Object.entries(scripts).map(async ([fileName, entry]) => {
				// A build for each entry, since the `iife` format can't share chunks between
				// several. `configFile: false` keeps the project's own config out, and `write:
				// false` hands the result back in memory.
				const built = (await build({
					configFile: false,
					logLevel: 'warn',
					publicDir: false,
					build: {
						write: false,
						target: 'esnext',
						modulePreload: false,
						rolldownOptions: {
							input: fileURLToPath(new URL(entry, import.meta.url)),
							output: { format: 'iife' },
						},
					},
				})) as Rolldown.RolldownOutput;
				// The entry's chunk comes first in the output.
				this.emitFile({ type: 'asset', fileName: `extensions/${fileName}`, source: built.output[0].code });
			});
			// The hook must last until all are emitted; one failed build rejects it.
			await Promise.all(written);
		},
	};
}
