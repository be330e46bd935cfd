/** How confidential the document is, as its label says: a banner over it, and who may change the label. */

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

export const securityLabel = {
	/** The label at the load, and whether this user may change it. */
	_onSecurityLabelValues(this: DocumentView, event: MapEvents['commandvalues']): void {
		if (event.commandName !== COMMAND) return;
		const label = event.commandValues as Label | undefined;
		this._updateSecurityLabelBanner(label?.marking);
		if (!label || this.getDocType() === 'drawing') return;
		const mayChange = this.wopi.UserCanChangeSecurityLabel !== false;
		this._securityLabelSupported = label.supported === true && mayChange;
		this.uiManager.showCommand(COMMAND, this._securityLabelSupported);
	},

	/** Somebody has changed it: everybody sees it, and every host hears it. */
	_onSecurityLabelState(this: DocumentView, state: unknown): void {
		const label = (state ?? {}) as Label;
		this._updateSecurityLabelBanner(label.marking);
		if (!label.action) return;
		const { action, classification = '', marking = '', oldClassification = '', oldMarking = '' } = label;
		this.fire('postMessage', {
			msgId: 'Security_Label_Changed',
			args: { action, classification, marking, oldClassification, oldMarking },
		});
	},

	_updateSecurityLabelBanner(this: DocumentView, marking = ''): void {
		if (!marking && !this._securityLabelBanner) return;
		this._securityLabelBanner ??= new SecurityLabelBanner();
		this._securityLabelBanner.update(marking);
	},
};
