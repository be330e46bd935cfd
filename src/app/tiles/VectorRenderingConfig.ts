/** Whether documents are drawn from what is on them, for host pages and extensions. */

import { app } from '../../core/app';
import type { DocumentType } from '../../protocol/session';
import { RenderManager } from './RenderManager';

export const VectorRenderingConfig = {
	startsOn(docType?: DocumentType): boolean {
		if (!window.vexaParams || !docType) return false;
		return window.startsDrawnFromVectors?.(docType) ?? false;
	},

	isEnabled: (): boolean => VectorRenderingConfig.startsOn(app.map?._docLayer?._docType),

	drawsSlidesFromVectors(): boolean {
		if (app.map?._docLayer) return RenderManager.drawsSlidesFromVectors();
		return VectorRenderingConfig.startsOn('presentation');
	},
};
