/*
 * Drives the security label through map events alone: first the values at load, then a change of
 * state. It checks the text on the page, the command's visibility and the message to the host.
 */
import { expect, test, vi } from 'vitest';
import { createTestMap } from '../../../test/testMap';

const COMMAND = '.vyx:SecurityLabel';

test('the label shows over the document, and the host hears who changes it', () => {
	const { map, hostMessages } = createTestMap();
	// The banner is inserted before the element with this id when first shown, so it must exist
	// before the first event.
	const content = document.createElement('div');
	content.id = 'main-document-content';
	document.body.append(content);
	const showCommand = vi.fn();
	Object.assign(map.uiManager, { showCommand });
	const label = { marking: 'Secret', supported: true };
	map.fire('commandvalues', { commandName: COMMAND, commandValues: label });
	expect(document.body.textContent).toContain('Secret');
	expect(map.securityLabel.isSupported).toBe(true);
	expect(showCommand).toHaveBeenLastCalledWith(COMMAND, true);

	const state = { marking: 'Public', action: 'changed', oldMarking: 'Secret' };
	map.fire('commandstatechanged', { commandName: COMMAND, state });
	expect(document.body.textContent).not.toContain('Secret');
	// The state names no classifications, so the host gets empty strings for them.
	const args = { ...state, classification: '', oldClassification: '' };
	expect(hostMessages).toContainEqual({ msgId: 'Security_Label_Changed', args });
});
