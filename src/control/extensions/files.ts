/** Reads the files that extensions come with, by their paths below the client's own. */

import { QFUtil } from '../../app/QFUtil';
import { app } from '../../core/app';
import type { Contributions } from '../../protocol/extensions';
import { isContributions } from './shapes';

export async function fetchFile(path: string): Promise<Response> {
	const answer = await fetch(QFUtil.getURL(path));
	if (!answer.ok) throw new Error(`HTTP ${answer.status}`);
	return answer;
}

export const fetchJson = async (path: string): Promise<unknown> => (await fetchFile(path)).json();

/** Nothing when it is missing or can't be read. */
export async function fetchObject<Content extends object>(path: string): Promise<Content | undefined> {
	const content = await fetchJson(path).catch(() => undefined);
	return content && typeof content === 'object' ? (content as Content) : undefined;
}

/** Without them the extension is there all the same. */
export async function loadContributions(
	id: string,
	folder: string,
	path: string,
): Promise<Contributions | undefined> {
	try {
		const contributions = await fetchJson(`${folder}${path}`);
		if (!isContributions(contributions)) throw new Error('malformed');
		return contributions as Contributions;
	} catch (error) {
		app.console.warn(`extension ${id}: contributes file "${path}" unreadable:`, error);
		return undefined;
	}
}
