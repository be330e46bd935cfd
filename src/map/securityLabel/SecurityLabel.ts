/** `map.securityLabel`: how confidential the document is, as its label says: a banner over it, and who may change the label. */

import type { DocumentView } from '../DocumentView';
import type { MapEvents } from '../events';
import { SecurityLabelBanner } from './SecurityLabelBanner';

const COMMAND = '.vyx:SecurityLabel';

interface Label {
	marking?: string;
	/** The document's format can carry a label. */
	supported?: boolean;
	/** What somebody has just done with the label. */
	action?: string;
	classification?: string;
	oldClassification?: string;
	oldMarking?: string;
}

export class SecurityLabel {
	private supported = false;
	private banner?: SecurityLabelBanner;

	constructor(private readonly map: DocumentView) {
		map.on('commandvalues', (event) => this.onValues(event), map.signal);
		map.stateChangeHandler.follow(COMMAND, ({ value }) => this.onState(value), map.signal);
	}

	/** The document can carry a label, and this user may change it. */
	get isSupported(): boolean {
		return this.supported;
	}

	/** Takes the label that the document has when it is loaded. */
	private onValues({ commandName, commandValues }: MapEvents['commandvalues']): void {
		if (commandName !== COMMAND) return;
		const label = commandValues as Label | undefined;
		this.show(label?.marking);
		const { map } = this;
		if (!label || map.getDocType() === 'drawing') return;
		this.supported = label.supported === true && map.wopi.UserCanChangeSecurityLabel !== false;
		map.uiManager.showCommand(COMMAND, this.supported);
	}

	/** Takes another label that somebody has chosen: everybody sees it, and every host hears it. */
	private onState(state: unknown): void {
		const label = (state ?? {}) as Label;
		this.show(label.marking);
		if (!label.action) return;
		const { action, classification = '', marking = '', oldClassification = '', oldMarking = '' } = label;
		this.map.fire('postMessage', {
			msgId: 'Security_Label_Changed',
			args: { action, classification, marking, oldClassification, oldMarking },
		});
	}

	private show(marking = ''): void {
		if (!marking && !this.banner) return;
		this.banner ??= new SecurityLabelBanner();
		this.banner.update(marking);
	}
}
