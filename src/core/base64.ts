/** Bytes as text, for where only text can go: the bridge of a shell, addresses that hold their data. */

/** As many values as a call surely takes. */
const RUN = 32768;

export function toBase64(bytes: Uint8Array): string {
	let text = '';
	for (let at = 0; at < bytes.length; at += RUN) {
		text += String.fromCharCode(...bytes.subarray(at, at + RUN));
	}
	return btoa(text);
}

export function fromBase64(text: string): Uint8Array<ArrayBuffer> {
	const characters = atob(text);
	const bytes = new Uint8Array(characters.length);
	for (let at = 0; at < bytes.length; at++) bytes[at] = characters.charCodeAt(at);
	return bytes;
}
