/*
 * Plays one crash report through the prompt, with a fake app that answers from a table and records
 * what it is told. Saving comes first and must leave the prompt open; sending then closes it and
 * shows the crash ID. The lists of calls are compared whole, so a request too many fails as well.
 */
import { expect, test, vi } from 'vitest';
import { createTestMapWithDialogs } from '../../../test/testDialogs';
import { CrashReportPrompt } from './CrashReportPrompt';

test('the user is asked once, may think better of keeping a copy, and sends the report', async () => {
	const { map } = createTestMapWithDialogs();
	const answers = {
		crashReportStatus: { pending: true, time: 'Monday', canSend: true },
		crashReportSave: '',
		crashReportSend: { sent: true, result: 'a1b2' },
	};
	const call = vi.fn(async (request: string) => answers[request as keyof typeof answers]);
	const tell = vi.fn();
	Object.assign(window, { postMobileCall: call, postMobileMessage: tell });

	CrashReportPrompt.check(map);
	// This early check must not use up the one question, or those below would do nothing.
	expect(call).not.toHaveBeenCalled();
	window.ThisIsTheWindowsApp = true;
	CrashReportPrompt.check(map);
	CrashReportPrompt.check(map);
	const press = (id: string) => document.getElementById(`${id}-button`)!.click();
	await expect.poll(() => document.body.textContent).toContain('The app closed unexpectedly on Monday.');
	press('crash-report-save');
	await expect.poll(() => call.mock.calls).toEqual([['crashReportStatus'], ['crashReportSave']]);
	expect(tell).not.toHaveBeenCalled();

	document.querySelector<HTMLInputElement>('#crash-report-dontask input')!.click();
	press('crash-report-send');
	await expect.poll(() => document.body.textContent).toContain('a1b2');
	// Told once, after sending, with the ticked box in it.
	expect(tell.mock.calls).toEqual([['crashReportDone dontask']]);
	expect(document.getElementById('modal-dialog-crash-report')).toBeNull();
	Object.assign(window, { ThisIsTheWindowsApp: undefined, postMobileCall: undefined });
});
