/** Calls of the shell's bridge, which answers later and carries text alone. */

import { fromBase64 } from '../../core/base64';
import type { Bridge, RemoteInfo } from '../nativeShell';

export function askShell(call: (bridge: Bridge, answer: (text: string) => void) => void): Promise<string> {
	return new Promise((resolve) => call(window.bridge!, resolve));
}

/** The local copy as the engine saved it last; nothing when the shell has none. */
export async function _druvReadLocalDocument(): Promise<Uint8Array | undefined> {
	const text = await askShell((bridge, answer) => bridge.readLocalDocBytes(answer));
	return text ? fromBase64(text) : undefined;
}

/** The address under which the server serves: its own, and the path before the editor's page. */
export function serverOf({ vexaServer, vexaPath = '' }: RemoteInfo): string {
	return vexaServer + vexaPath.slice(0, Math.max(0, vexaPath.indexOf('/browser/')));
}

/** A failure may be anything that the shell or the network throws. */
export function messageOf(failure: unknown): string {
	return (failure as Error | undefined)?.message || String(failure);
}
