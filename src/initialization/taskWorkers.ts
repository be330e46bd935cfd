/**
 * Starts the workers that decode the document's tiles. They need as long as the client does to load, so the
 * bootstrap calls this, and `app.socket` takes them over.
 */

declare global {
	interface Window {
		/** None when they can't run; then the page decodes the tiles itself. */
		taskWorkers?: Worker[];
	}
}

/** One keeps up with the network. On a large screen a second one helps when all of it is decoded anew. */
const workerCount = () => (screen.width * devicePixelRatio > 2560 ? 2 : 1);

export function startTaskWorkers(): Worker[] {
	const workers: Worker[] = [];
	try {
		for (let i = 0; i < workerCount(); i++) {
			const worker = new Worker(new URL('../app/tiles/tileWorker.ts', import.meta.url), { type: 'module' });
			// Heard only until the connection listens.
			worker.onerror = ({ message }) => {
				console.error('A worker could not start:', message);
				for (const started of workers.splice(0)) started.terminate();
			};
			workers.push(worker);
		}
	} catch (error) {
		// The page forbids workers, or the browser has none.
		console.error('No worker could start:', error);
	}
	return workers;
}
