/** How documents are opened from here: the app does it, in a window or tab of its choice. */

export function openDocument(address: string): void {
	window.postMobileMessage?.(`opendoc file=${encodeURIComponent(address)}`);
}

/** Begins a new document with what is in a file; `name` is how the document is to be called. */
export function openCopy(address: string, name: string): void {
	const named = `${address}#${encodeURIComponent(name)}`;
	window.postMobileMessage?.(`opendoc file=${encodeURIComponent(named)} draft=true`);
}

/** Has people choose a file of their computer. Nothing when they don't. */
export function pickFile(accept = ''): Promise<File | undefined> {
	const input = document.createElement('input');
	input.type = 'file';
	input.accept = accept;
	return new Promise((resolve) => {
		input.addEventListener('change', () => resolve(input.files?.[0]));
		input.addEventListener('cancel', () => resolve(undefined));
		input.click();
	});
}

/** The whole file as an address, which the app can read too. */
export function dataAddressOf(file: Blob): Promise<string> {
	const reader = new FileReader();
	return new Promise((resolve, reject) => {
		reader.addEventListener('load', () => resolve(reader.result as string));
		reader.addEventListener('error', () => reject(reader.error));
		reader.readAsDataURL(file);
	});
}
