/**
 * The document layer of presentations and drawings. It shows one part at a time: a slide, or a page of a
 * drawing. A part is known by its place in the list, and for good by its page's id.
 */

import { ViewLayoutSlidra } from '../../../app/view/ViewLayoutSlidra';
import { app } from '../../../core/app';
import { addTopics, joinTopics } from '../../../core/joinTopics';
import { SimplePoint } from '../../../geometry/SimplePoint';
import type { DocumentView } from '../../../map/DocumentView';
import type { DocumentStatus } from '../../../protocol/session';
import { CanvasTileLayer } from '../CanvasTileLayer';
import { partPicks } from './partPicks';
import { slideStatus } from './slideStatus';

const topics = joinTopics(partPicks, slideStatus);
type Topics = typeof topics;

export interface SlidraTileLayer extends Topics {}

export class SlidraTileLayer extends CanvasTileLayer {
	static {
		addTopics(SlidraTileLayer, topics);
	}

	/** Parts that this view has asked for and the server hasn't confirmed, the oldest first (partPicks.ts). */
	_pendingPartPicks: string[] = [];
	/** The size of the current part, and of each part where they differ, in twips (slideStatus.ts). */
	_partWidthTwips = 0;
	_partHeightTwips = 0;
	_partDimensions: SimplePoint[] = [];

	override beforeAdd(map: DocumentView): void {
		map.uiManager.initializeSpecializedUI(this._docType);
	}

	override _createLayout(): ViewLayoutSlidra {
		return new ViewLayoutSlidra();
	}

	override _onStatusMsg(status: DocumentStatus, textMsg: string): void {
		this._takeStatus(status, textMsg);
	}

	/** Empty for what is no index of the list. */
	override getPartFromIndex(index: number): string {
		return app.slidra.partList?.[index]?.part ?? '';
	}

	override getIndexFromPart(part: string): number {
		return app.slidra.partList?.findIndex((slide) => slide.part === part) ?? -1;
	}

	getPartDimensions(index: number): SimplePoint {
		return this._partDimensions[index] ?? new SimplePoint(this._partWidthTwips, this._partHeightTwips);
	}
}

/** For `onDemand`. */
export { SlidraTileLayer as DocumentLayer };
