/** Add-ons for Apps Script have no manifest of ours. It is made from their files, and from the menu that their code builds. */

import { app } from '../../core/app';
import type { Contributions, ExtensionCommand, ExtensionManifest } from '../../protocol/extensions';
import { fetchObject, loadContributions } from './files';
import type { ScriptServices } from './ScriptServices';
import { isMenuItem } from './shapes';

/** `_vexa-gas.json`: what whoever has put the add-on here says of it. */
interface Listing {
	name?: string;
	supports?: string[];
	scripts?: string[];
}

/** `_vexa-gas-manifest.json`: what holds over all else. */
type Overrides = Omit<ExtensionManifest, 'contributes'> & { contributes?: string };

interface AddOnMenuItem {
	functionName?: string;
	caption?: string;
}

/** Nothing for a folder that holds no add-on. */
export async function tryLoadAppsScriptExtension(
	id: string,
	folder: string,
	services: ScriptServices,
): Promise<ExtensionManifest | undefined> {
	const isAddOn = await fetch(app.QFUtil.getURL(`${folder}appsscript.json`));
	if (!isAddOn.ok) return undefined;
	// An answer that nobody reads keeps its connection.
	await isAddOn.text();
	const listing = (await fetchObject<Listing>(`${folder}_vexa-gas.json`)) ?? {};
	const overrides = await loadOverrides(id, folder);
	const supports = overrides.supports ?? listing.supports;
	const manifest: ExtensionManifest = {
		manifestVersion: overrides.manifestVersion ?? '0.2',
		name: overrides.name || listing.name || id,
		isGasExtension: true,
		...(overrides.icon && { icon: overrides.icon }),
		...(supports?.length && { supports }),
	};
	if (!listing.scripts?.length) return manifest;
	const items = await collectGasAddonMenu(id, services).catch((error) => {
		app.console.warn(`extension ${id}: __vexaGasMenu invocation failed:`, error);
		return [];
	});
	const { contributes: path } = overrides;
	const contributed = path ? ((await loadContributions(id, folder, path)) ?? {}) : {};
	const contributes = withMenu(id, contributed, items);
	return contributes.commands.length ? { ...manifest, gasContext: {}, contributes } : manifest;
}

async function loadOverrides(id: string, folder: string): Promise<Overrides> {
	const answer = await fetch(app.QFUtil.getURL(`${folder}_vexa-gas-manifest.json`)).catch(() => undefined);
	if (!answer?.ok) return {};
	try {
		const overrides = await answer.json();
		if (!overrides || typeof overrides !== 'object' || Array.isArray(overrides))
			throw new Error('not an object');
		return overrides;
	} catch (error) {
		app.console.warn(`extension ${id}: malformed _vexa-gas-manifest.json: ${error}`);
		return {};
	}
}

/** Runs what builds the add-on's menu. */
async function collectGasAddonMenu(id: string, services: ScriptServices): Promise<AddOnMenuItem[]> {
	const menu = await services.collectMenu(id);
	return Array.isArray(menu) ? menu.filter(isMenuItem) : [];
}

/** Entries of the menu become commands. Separators stand between two of them only. */
function withMenu(
	id: string,
	contributed: Contributions,
	items: readonly AddOnMenuItem[],
): Contributions & { commands: ExtensionCommand[] } {
	const commands = new Map<string, ExtensionCommand>();
	const extensionsMenu: Contributions['extensionsMenu'] = [];
	for (const { functionName, caption } of items) {
		if (!functionName) {
			if (extensionsMenu.length && !extensionsMenu.at(-1)!.separator)
				extensionsMenu.push({ separator: true });
			continue;
		}
		let command = functionName;
		for (let count = 2; commands.has(command); count++) command = `${functionName}:${count}`;
		commands.set(command, { id: command, title: caption || functionName, gasFunctionName: functionName });
		extensionsMenu.push({ command });
	}
	if (extensionsMenu.at(-1)?.separator) extensionsMenu.pop();
	for (const { id: command, title, icon } of contributed.commands ?? []) {
		if (commands.has(command)) app.console.warn(`extension ${id}: command ${command} is already defined`);
		else commands.set(command, { id: command, title, icon, gasFunctionName: command });
	}
	return { ...contributed, commands: [...commands.values()], extensionsMenu };
}
