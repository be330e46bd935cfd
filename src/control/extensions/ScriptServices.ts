/** Runs scripts of extensions and add-ons, and answers what they ask of the page meanwhile. One for all extensions. */

import type { DocumentView } from '../../map/DocumentView';
import { type GasHandlers, GasProxies, type GasRun } from './addOns/GasProxies';
import { ScriptCalls } from './ScriptCalls';

/** Milliseconds for which an add-on that builds its menu may be silent. All extensions wait for it. */
const MENU_SILENCE = 10_000;

export class ScriptServices {
	readonly calls: ScriptCalls;
	readonly proxies: GasProxies;

	constructor(readonly map: DocumentView) {
		this.calls = new ScriptCalls(map);
		this.proxies = new GasProxies(map);
	}

	/** `more` is what its script can ask for beside what all can. */
	async runAddOn(run: GasRun, name: string, args: readonly unknown[], more?: GasHandlers): Promise<unknown> {
		const { extensionId } = run;
		const proxyId = this.calls.makeId('gas');
		this.proxies.register(proxyId, run, more);
		try {
			return await this.calls.run({ extensionId, kind: 'gas', name, proxyId, args });
		} finally {
			this.proxies.forget(proxyId);
		}
	}

	/** Nobody has asked for anything yet: what the add-on asks is answered without them. */
	async collectMenu(extensionId: string): Promise<unknown> {
		const proxyId = this.calls.makeId('gas-collect');
		const silence = new AbortController();
		let timer: number | undefined;
		const wait = () => {
			window.clearTimeout(timer);
			timer = window.setTimeout(() => silence.abort(), MENU_SILENCE);
		};
		this.proxies.register(proxyId, { extensionId, isUnasked: true, onCall: wait });
		wait();
		try {
			const call = { extensionId, kind: 'gas', name: '__vexaGasMenu', proxyId, args: [] } as const;
			return await this.calls.run(call, silence.signal);
		} finally {
			window.clearTimeout(timer);
			this.proxies.forget(proxyId);
		}
	}
}
