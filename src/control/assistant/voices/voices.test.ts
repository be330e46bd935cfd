/*
 * Checks how the assistant's stored tones and prompts come back and how the slash menu uses them.
 * The first test writes damaged JSON into the preferences and reads it through a new Voices; the
 * second drives a real sidebar with typed keys. Both share window.prefs, so stored values have to
 * be in place before the object that reads them is made.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { addTestLayer, createTestMap } from '../../../../test/testMap';
import { QFUtil } from '../../../app/QFUtil';
import { AIChatSidebar } from '../AIChatSidebar';
import { Voices } from './Voices';

beforeEach(() => {
	// The preferences outlast a test, so without this the prompts of one would turn up in the
	// next. Before the first map there may be no window.prefs yet.
	for (const key of ['customTones', 'toneIconRecents', 'selectedTone', 'customPrompts']) {
		window.prefs?.remove(`aichat.${key}`);
	}
});

test('of what was stored, only what is whole comes back', () => {
	createTestMap();
	const tone = { id: 'tone-1', name: 'Quick', icon: '😊', description: 'Short' };
	// Of the three entries only the middle one has all its fields. The prompts below are not even
	// JSON and have to come back as an empty list.
	window.prefs.set('aichat.customTones', JSON.stringify([{ id: 'tone-2' }, tone, null]));
	window.prefs.set('aichat.customPrompts', '{');
	window.prefs.set('aichat.toneIconRecents', '["a"]');
	window.prefs.set('aichat.selectedTone', 'tone-1');
	const voices = new Voices();
	expect([voices.customTones, voices.customPrompts, voices.recentIcons.length]).toEqual([[tone], [], 8]);
	expect(voices.asked).toEqual({ tone: 'custom', customToneDescription: 'Short', emojify: false });
	// This id belongs to the entry that was dropped, so no tone may be chosen.
	window.prefs.set('aichat.selectedTone', 'tone-2');
	expect(new Voices().asked.tone).toBeNull();
});

test('"/" finds saved prompts by their names, and the keys run one', async () => {
	const { map } = createTestMap();
	const panelFrame = '<div id="aichat-dock-wrapper"><div id="aichat-panel"></div></div>';
	document.body.insertAdjacentHTML('beforeend', panelFrame);
	addTestLayer(map, { recalculateZoomOnResize() {} });
	vi.spyOn(map, 'getDocType').mockReturnValue('text');
	await QFUtil.loadSanitizer();
	const prompt = (name: string) => ({ id: name, name, prompt: `Do ${name}` });
	const prompts = ['Summarise meeting', 'Meeting minutes', 'Other'].map(prompt);
	window.prefs.set('aichat.customPrompts', JSON.stringify(prompts));
	const panel = new AIChatSidebar(map);
	const run = vi.spyOn(panel, 'runOnSelection').mockReturnValue();
	panel.show();
	const shown = () => [...document.querySelectorAll('#aichat-slash-menu *')].map((row) => row.textContent);
	await userEvent.type(panel.screen.input, '/MEET');
	// Case doesn't matter. A name that starts with the typed text comes before one that only
	// contains it, though it was stored later.
	expect(shown()).toEqual(['/Meeting minutes', '/Summarise meeting', '+ Add a prompt']);
	await userEvent.keyboard('{Enter}');
	// No row is chosen at first, so Enter alone runs nothing; the arrow key has to pick one.
	expect(run).not.toHaveBeenCalled();
	await userEvent.keyboard('{ArrowDown}{Enter}');
	expect([run.mock.calls, panel.screen.text]).toEqual([[['Do Meeting minutes']], '']);
});
