import { inDocuments } from '../../app/actionTable';
import { app } from '../../core/app';

const toggle = () => app.map.uiManager.toggleRuler();

/** The engine has no ruler for texts: its command is the client's there. */
export const rulerActions = inDocuments(
	['text'],
	[
		['showruler', toggle],
		['.vyx:ShowRuler', toggle],
	],
);
