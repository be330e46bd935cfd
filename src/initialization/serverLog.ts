/** Puts one line into the server's log, over the first road that is open. */
export function logServer(line: string): void {
	if (window.ThisIsAnApp) window.postMobileError?.(line);
	else if (window.isRawSocketOpen()) window.socket!.send(line);
	else {
		const folder = location.pathname.slice(0, location.pathname.lastIndexOf('/') + 1);
		const headers = { 'Content-Type': 'application/json' };
		const body = `${window.vexaLogging} ${line}`;
		fetch(`${folder}browser-logging`, { method: 'POST', headers, body }).catch(() => {});
	}
}
