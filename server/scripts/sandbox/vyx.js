/**
 * What scripts of extensions find in the sandbox: `vyx` is the document, as its user sees it, and the functions that they
 * offer go into `remote`.
 */
{
	const { askServer } = /** @type {any} */ (globalThis);
	const textOf = (/** @type {unknown} */ value) =>
		typeof value === 'object' && !(value instanceof Error) ? JSON.stringify(value) : String(value);
	const log = (/** @type {unknown[]} */ ...values) => askServer('log', values.map(textOf).join(' '));
	Object.assign(globalThis, {
		remote: {},
		vyx: {
			/** The selected text; of cells, a line a row, with tabs between them. */
			selection: () => askServer('selection'),
			/** Puts text in the place of what is selected. */
			insert: (/** @type {unknown} */ text) => askServer('insert', String(text)),
			/** Writes into a cell of the sheet that is shown, such as "B3". */
			cell: (/** @type {unknown} */ address, /** @type {unknown} */ value) =>
				askServer('cell', String(address), String(value)),
		},
		console: { log, info: log, warn: log, error: log },
	});
}
