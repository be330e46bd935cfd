/** Guards a value that must be there (the active document, a container): without it the caller stops here. */
export function ensureValue<Value>(value: Value | null | undefined, what = 'value'): asserts value is Value {
	if (value === null || value === undefined) throw new Error(`Missing ${what}`);
}
