/** Tells the page that frames the editor when sheets or slides change. Text documents have none, and they are all there is yet. */

import type { DocumentView } from '../DocumentView';
import type { MapEvents } from '../events';

export class DocPartChanged {
	constructor(readonly post: (message: MapEvents['postMessage']) => void) {}

	listenTo(_map: DocumentView): void {}
}
