/*
 * Checks how the time limit for the assistant is read from the view settings: text that is no
 * number gives the usual 300 seconds, and a number below 10 is raised to 10.
 */
import { expect, test } from 'vitest';
import { createTestMap } from '../../../test/testMap';
import { ServerConnectionService } from './ServerConnectionService';

test.each([
	[undefined, 300],
	['', 300],
	['soon', 300],
	['0', 10],
	['600', 600],
])('with "%s" in its settings, the assistant may take %i seconds', (aiRequestTimeout, seconds) => {
	const { map } = createTestMap();
	map.uiManager = { initializeAIAssistant() {} } as never;
	new ServerConnectionService().onViewSetting({ aiRequestTimeout });
	expect(map.aiRequestTimeout).toBe(seconds);
});
