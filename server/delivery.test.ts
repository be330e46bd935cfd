/*
 * Loading the session must already bring in all exceptions: they are noted first, and loading
 * every protocol module afterwards may add none.
 */
import { expect, test } from 'vitest';
import './Session';
import { exceptions } from '../src/protocol/delivery';

test('the server knows every message that is not counted, or it would take missing input for arrived', async () => {
	const known = [...exceptions.keys()];
	const files = import.meta.glob('../src/protocol/**/!(*.test).ts');
	for (const load of Object.values(files)) await load();
	expect([...exceptions.keys()]).toEqual(known);
});
