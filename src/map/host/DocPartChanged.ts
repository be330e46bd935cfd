/** Tells the page that frames the editor which sheet or slide is shown, and how many there are. */

import type { DocumentView } from '../DocumentView';
import type { MapEvents } from '../events';

export class DocPartChanged {
	private _told = '';

	constructor(readonly post: (message: MapEvents['postMessage']) => void) {}

	listenTo(map: DocumentView): void {
		const tell = ({ selectedPart, parts }: MapEvents['updateparts' | 'setpart']) => {
			const now = `${selectedPart} of ${parts}`;
			if (now === this._told) return;
			this._told = now;
			this.post({ msgId: 'Doc_PartChanged', args: { Part: selectedPart, Parts: parts } });
		};
		map.on('updateparts', tell, map.signal);
		map.on('setpart', tell, map.signal);
	}
}
