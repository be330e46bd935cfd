/*
 * Plays the engine's part by firing its answers on a test map, and reads the outcome from the
 * spied log, the count of sent messages and the snackbar. One answer comes before any signing has
 * begun; then each bad answer meets a signing freshly begun with insert. The list builders are
 * called directly at the end, without events.
 */
import { expect, test, vi } from 'vitest';
import { createTestMapWithDialogs } from '../../../test/testDialogs';
import { app } from '../../core/app';
import { ESignature } from './ESignature';

test('answers that are late, unreadable or refused end in a line of the log and an offer to try again', () => {
	const { map, sent } = createTestMapWithDialogs();
	const warn = vi.spyOn(app.console, 'warn').mockImplementation(() => {});
	const lastWarning = () => String(warn.mock.lastCall?.[0]);
	const signing = new ESignature(map, 'https://sign.example', 'us');
	const values = (commandValues: unknown) =>
		map.fire('commandvalues', { commandName: '.vyx:Signature', commandValues });
	const prepared = (result: unknown, success = true) =>
		map.fire('commandresult', { commandName: '.vyx:PrepareSignature', success, result });
	const count = () => sent.length;

	// Without insert no step is set, so even a well-formed digest is passed over and no
	// preparation is sent.
	values({ signatureTime: 1, digest: 'QQ==' });
	expect([count(), lastWarning()]).toEqual([0, expect.stringContaining('late answer')]);

	const cases: [answer: () => void, warning: string][] = [
		[() => values({ signatureTime: 'x' }), 'no digest'],
		[() => prepared({ message: 'closed' }, false), 'prepare-files-for-signing failed: closed'],
		[() => prepared({ doc_id: 'd', available_methods: [1], method_configs: [] }), 'unreadable answer'],
	];
	for (const [answer, warning] of cases) {
		signing.insert();
		// The first case is itself the answer to the digest request. The others need a good digest
		// before them, or they would be passed over as late.
		if (answer !== cases[0][0]) values({ signatureTime: 1, digest: 'QQ==' });
		answer();
		expect(lastWarning()).toContain(warning);
		expect(map.uiManager.hasSnackbar('The document has not been signed.')).toBe(true);
	}

	// What the tables don't know shows by its code, as text.
	const methods = [
		{ action_type: 'new-signature', supported_countries: ['XX', 'DE'] },
		{ action_type: 'gone-signature', supported_countries: ['DE', 'FR'] },
	];
	// DE stands in both methods but is listed once, and codes keep the order in which they first
	// appear.
	expect(signing.createCountryList(methods)).toEqual([
		{ code: 'XX', name: 'XX' },
		{ code: 'DE', name: 'Germany' },
		{ code: 'FR', name: 'France' },
	]);
	expect(signing.createProviders(['<b>', 'new-signature'], methods)).toEqual([
		{ action_type: '<b>', name: '<b>', countryCodes: [] },
		{ action_type: 'new-signature', name: 'new-signature', countryCodes: ['XX', 'DE'] },
	]);
});
