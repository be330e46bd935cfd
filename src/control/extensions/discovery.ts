/**
 * Finds the extensions that the server offers for a document: those that are always there, and those of the administrator's
 * preset. One that can't be used costs a line in the log, and no other.
 */

import { app } from '../../core/app';
import type { DocumentView } from '../../map/DocumentView';
import { type ExtensionManifest, isExtensionId } from '../../protocol/extensions';
import type { DocumentType } from '../../protocol/session';
import { tryLoadAppsScriptExtension } from './addOnManifest';
import { localizeManifest } from './catalogues';
import { ExtensionControl } from './ExtensionControl';
import { fetchJson, loadContributions } from './files';
import type { ScriptServices } from './ScriptServices';
import { isManifest } from './shapes';

/** By their ids, in the order of their lists. */
export async function loadExtensions(
	map: DocumentView,
	docType: DocumentType,
	services: ScriptServices,
): Promise<Map<string, ExtensionControl>> {
	const found = new Map<string, ExtensionControl>();
	if (!mayHaveExtensions(map)) return found;
	const folders = new Map(await listFolder('extensions/'));
	if (app.presetConfigId) {
		const preset = `preset/${encodeURIComponent(app.presetConfigId)}/extensions/`;
		for (const [id, folder] of await listFolder(preset)) folders.set(id, folder);
	}
	const loads = [...folders].map(async ([id, folder]) => {
		const manifest = await loadManifest(id, folder, services).catch((error) => {
			app.console.warn(`extension ${id}: failed to load:`, error);
		});
		return { id, folder, manifest };
	});
	for (const { id, folder, manifest } of await Promise.all(loads)) {
		if (!manifest) continue;
		const { manifestVersion, supports } = manifest;
		if (manifestVersion !== '0.2') {
			app.console.warn(`extension ${id}: unsupported manifestVersion ${manifestVersion}`);
		} else if (!isManifest(manifest)) {
			app.console.warn(`extension ${id}: malformed manifest`);
		} else if (!supports?.length || supports.includes(docType)) {
			found.set(id, new ExtensionControl(map, id, manifest, folder, services));
		}
	}
	return found;
}

/** Whoever may neither write nor take anything out of the document gets none. */
function mayHaveExtensions({ wopi, options }: DocumentView): boolean {
	if (!window.enableExperimentalFeatures || app.isReadOnly()) return false;
	if (!options.wopi) return true;
	return Boolean(wopi.UserCanWrite && !wopi.DisableCopy && !wopi.DisableExport && !wopi.DisablePrint);
}

/** The extensions in it, with their own folders. */
async function listFolder(folder: string): Promise<[id: string, folder: string][]> {
	try {
		const ids = await fetchJson(`${folder}index.json`);
		if (!Array.isArray(ids) || !ids.every(isExtensionId)) throw new Error('Not a list of names');
		return ids.map((id) => [id, `${folder}${id}/`]);
	} catch (error) {
		app.console.warn(`extension discovery: ${folder}index.json unreadable:`, error);
		return [];
	}
}

/** What has no usable manifest may be an add-on for Apps Script. */
async function loadManifest(
	id: string,
	folder: string,
	services: ScriptServices,
): Promise<ExtensionManifest> {
	try {
		const manifest = (await fetchJson(`${folder}manifest.json`)) as ExtensionManifest;
		const path = manifest.contributes as string | undefined;
		manifest.contributes = path ? await loadContributions(id, folder, path) : undefined;
		await localizeManifest(manifest, folder);
		return manifest;
	} catch (error) {
		const manifest = await tryLoadAppsScriptExtension(id, folder, services);
		if (!manifest) throw error;
		await localizeManifest(manifest, folder);
		return manifest;
	}
}
