/** Which models a provider has. The server asks it: pages may not, and don't have the key. */

import { console } from '../../../core/console';
import { _ } from '../../../core/translate';
import type { SettingsServer } from '../SettingsServer';

const texts: Record<number, string | undefined> = {
	400: _('Invalid request'),
	401: _('Invalid API key'),
	403: _('API key lacks permissions'),
	404: _('Invalid provider configuration'),
	421: _(
		"This AI host is not in the server's allowed AI host list (ai.allowed_hosts). Ask your administrator to permit it.",
	),
	429: _('Rate limited - please wait a moment and retry'),
	500: _('API server error - try again later'),
	503: _('Service temporarily unavailable'),
};

export function describeModelFetchError(status: number, body: string): string {
	if (body) console.warn(`fetch-models failed (HTTP ${status}): ${body}`);
	if (status === 429 && body.includes('insufficient_quota')) {
		return _('API quota exceeded - check your plan and billing details');
	}
	const other = _('Could not fetch models (HTTP {0}). Check the provider URL and API key.');
	return texts[status] ?? other.replace('{0}', String(status));
}

/** Fails with what people are told. An empty key stands for the stored one. */
export async function fetchModels(
	server: SettingsServer,
	url: string,
	key: string,
	kind: string,
): Promise<string[]> {
	const answer = await server.request('fetchModels', { url, key, kind }).catch(() => undefined);
	if (!answer) throw new Error(_('Failed to fetch models'));
	if (!answer.ok) throw new Error(describeModelFetchError(answer.status, await answer.text()));
	const { models } = (await answer.json().catch(() => ({}))) as { models?: unknown };
	const names = Array.isArray(models) ? models.filter((name) => typeof name === 'string') : [];
	if (!names.length) throw new Error(_('No models found'));
	return names;
}
