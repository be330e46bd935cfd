/** The page's side of the measurement of the assistant: answers come in, and are laid out. */

import type { AIChatSidebar } from '../src/control/assistant/AIChatSidebar';
import type { AppState } from '../src/core/app';
import { afterPaint, nextFrame } from './scrollingPage';

/**
 * The ratio of a round is the time behind 300 messages divided by that behind 3, so 1 means that
 * length costs nothing.
 */
const [LONG, SHORT] = [300, 3];
const ROUNDS = 12;
const WARM_UP = 2;
const ANSWERS = 15;
const TEXT =
	'It stands in **the second row**, and says:\n\n- one thing\n- and another\n\nIs that what you mean';

export async function measure(): Promise<number> {
	const { app } = window as unknown as { app: AppState };
	window.prefs.set('aichat.firstUseNotice', '1');
	app.dispatcher.dispatch('aichat');
	while (!app.map.assistant?.isVisible()) await nextFrame();
	const panel = app.map.assistant as AIChatSidebar;

	/** Milliseconds until a few answers behind so many messages show. */
	const turn = async (count: number) => {
		panel.clearConversation();
		for (let i = 0; i < count; i++) panel.append({ role: i % 2 ? 'assistant' : 'user', content: TEXT });
		const log = document.getElementById('aichat-messages-area')!;
		await nextFrame();
		// The newest messages are in sight before the clock starts, and 'instant' keeps a smooth
		// scroll from running on into the measured time.
		log.scrollTo({ top: log.scrollHeight, behavior: 'instant' });
		await nextFrame();
		let time = 0;
		for (let i = 0; i < ANSWERS; i++) {
			// No request is sent: the panel is put by hand into the state of waiting for one,
			// under the same id that the result below carries.
			panel.isProcessing = true;
			panel.currentRequestId = 'measured';
			await nextFrame();
			const start = performance.now();
			panel.onAIChatResult({ requestId: 'measured', success: true, content: TEXT });
			await afterPaint();
			time += performance.now() - start;
		}
		return time;
	};
	const ratios: number[] = [];
	// Rounds -2 and -1 only warm up: both lengths run, but their ratio is dropped. Rounds 0 to 11
	// give the 12 ratios.
	for (let round = -WARM_UP; round < ROUNDS; round++) {
		const ratio = (await turn(LONG)) / (await turn(SHORT));
		if (round >= 0) ratios.push(ratio);
	}
	// The index is 12 >> 1 = 6, the upper of the two middle ratios, so a few slow rounds don't
	// decide.
	return ratios.toSorted((a, b) => a - b)[ROUNDS >> 1];
}
