/** Runs in the page: times work until it is seen. */

/** Resolves behind the page's next picture. */
export async function painted(): Promise<void> {
	await new Promise(requestAnimationFrame);
	await new Promise((done) => setTimeout(done));
}

/** Milliseconds until the next picture of the page, with all that has to be done for it. */
export async function timeToPicture(work: () => void): Promise<number> {
	await painted();
	const start = performance.now();
	work();
	await painted();
	return performance.now() - start;
}
