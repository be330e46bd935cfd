import type { ViewSettings } from '../../src/protocol/settings';

/** What a page is told of the assistant. */
export function assistantSettings(): ViewSettings {
	return { aiConfigured: true, aiModelName: 'Stand-in', aiEthicalRating: 'A' };
}
