/** What extensions add to the menus: one of their own, and entries in ours. */

import { app } from '../../core/app';
import type { ExtensionManifest } from '../../protocol/extensions';
import { action, type MenuEntry } from './definitions/MenuEntry';
import type { Menubar } from './Menubar';

/**
 * Adds the entries of extensions to a built list of menus, which both methods change in place. One
 * fills or removes the extensions menu, the other appends commands to the top menus that manifests
 * name. Filling replaces what that menu held, so it has to come before commands are appended to
 * it. Appended entries have ids like ext:extension:command, by which they are found again.
 */
export const extensionMenus = {
	_refreshExtensionsMenu(this: Menubar, menus: MenuEntry[]): void {
		const at = menus.findIndex(({ id }) => id === 'extensions-menu');
		if (at < 0) return;
		if (!window.enableExperimentalFeatures) {
			menus.splice(at, 1);
			return;
		}
		const ids = [...this._map!._extensions.keys()].sort();
		const submenus = ids.map((id) => submenuOf(id, this._map!._extensions.get(id)!.options.manifest));
		menus[at].menu = submenus.filter((entry) => entry !== undefined);
	},

	_applyExtensionMenuContributions(this: Menubar, menus: MenuEntry[]): void {
		// Earlier contributions go first, even when the feature is off, so that repeated calls
		// neither double entries nor keep those of removed extensions.
		for (const entry of menus) entry.menu = entry.menu?.filter(({ id }) => !id?.startsWith('ext:'));
		if (!window.enableExperimentalFeatures) return;
		for (const [id, { options }] of this._map!._extensions) {
			for (const [menuId, commands] of Object.entries(options.manifest.contributes?.menus ?? {})) {
				const target = menus.find((entry) => entry.id === menuId);
				if (!target) {
					app.console.warn(`extension ${id}: contributes.menus names unknown menu "${menuId}"`);
					continue;
				}
				const place = `contributes.menus["${menuId}"]`;
				const entries = commands.map((command) => entryOf(id, options.manifest, command, place));
				target.menu = [...(target.menu ?? []), ...entries.filter((entry) => entry !== undefined)];
			}
		}
	},
};

/** Nothing for an extension that offers nothing there. */
function submenuOf(id: string, manifest: ExtensionManifest): MenuEntry | undefined {
	const { name = id, entry, contributes } = manifest;
	const items = (contributes?.extensionsMenu ?? []).map(
		({ command = '', separator }): MenuEntry | undefined =>
			separator ? { type: 'separator' } : entryOf(id, manifest, command, 'contributes.extensionsMenu'),
	);
	const menu = [entry ? action(`extension-toggle-${id}`, name) : undefined, ...items];
	const known = menu.filter((item) => item !== undefined);
	// An extension without an entry that lists just one unknown command ends with an empty list
	// and gets no submenu.
	return known.length ? { type: 'menu', id: `ext-menu-${id}`, name, menu: known } : undefined;
}

function entryOf(
	id: string,
	{ contributes }: ExtensionManifest,
	commandId: string,
	place: string,
): MenuEntry | undefined {
	// A command missing from contributes.commands is reported and yields undefined, which both
	// callers filter out; a title left out falls back to the command's id.
	const command = contributes?.commands?.find((known) => known.id === commandId);
	if (command) return action(`ext:${id}:${commandId}`, command.title ?? commandId);
	app.console.warn(`extension ${id}: ${place} names unknown command "${commandId}"`);
	return undefined;
}
