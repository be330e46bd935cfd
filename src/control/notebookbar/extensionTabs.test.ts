/*
 * Feeds `addExtensionTabs` two broken manifests and a sound one, and checks that whatever can be
 * read still gets its place.
 */
import { expect, test, vi } from 'vitest';
import { app } from '../../core/app';
import type { Extension } from '../../map/controls';
import { addExtensionTabs } from './extensionTabs';

test('a manifest that makes no sense keeps nobody else out of the ribbon', () => {
	const warn = vi.spyOn(app.console, 'warn').mockReturnValue();
	const extension = (contributes: object) =>
		({ options: { manifest: { entry: 'panel.html', contributes } } }) as unknown as Extension;
	const extensions = new Map([
		['nameless', extension({ notebookbar: [{ groups: [] }] })],
		['odd', extension({ extensionsMenu: 7, notebookbar: [{ tab: 'Odd', groups: [{ items: 'x' }] }] })],
		['sound', extension({ notebookbar: [{ tab: 'Sound' }] })],
	]);
	const tabs = addExtensionTabs([], extensions);
	expect(tabs.map(({ name }) => name)).toEqual(['Extensions', 'Sound']);
	expect(tabs[0].items().map(({ id }) => id)).toEqual(['extensions-of-nameless', 'extensions-of-sound']);
	// One for the tab without a name, and two for "odd", whose menu and whose tab are read in
	// separate passes and fail in each.
	expect(warn).toHaveBeenCalledTimes(3);
});
