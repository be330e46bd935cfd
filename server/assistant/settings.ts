/** Who answers: the stand-in, or the provider that the server was started with. */

import type { ViewSettings } from '../../src/protocol/settings';
import type { Provider } from './provider';

let chosen: Provider | undefined;

export function chooseProvider(provider: Provider | undefined): void {
	chosen = provider;
}

export const chosenProvider = (): Provider | undefined => chosen;

/** What a page is told of the assistant. */
export function assistantSettings(own?: Provider): ViewSettings {
	const provider = own ?? chosen;
	if (provider) return { aiConfigured: true, aiModelName: provider.model };
	return { aiConfigured: true, aiModelName: 'Stand-in', aiEthicalRating: 'A' };
}
