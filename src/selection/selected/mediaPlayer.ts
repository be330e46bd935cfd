/** The player of a selected video or sound. One that runs goes on when its object is selected again, or moved. */

import { RenderManager } from '../../app/tiles/RenderManager';
import { app } from '../../core/app';
import type { Range2D } from '../../geometry/Range2D';
import type { SelectionInfo } from '../../protocol/objects/selection';
import type { GraphicSelection } from '../GraphicSelection';
import { boxOfAll } from '../objects/boxes';
import { rangeOf } from '../report/tileHandles';
import { MediaPlayerSection } from '../section/MediaPlayerSection';

export const mediaPlayer = {
	onEmbeddedVideoContent(this: GraphicSelection, info: SelectionInfo): void {
		// Addresses come with their questions escaped; the server's proxy looks for its own.
		this.showThePlayer({ ...info, url: info.url?.replace('%26RouteToken=', '&RouteToken=') });
	},

	showThePlayer(this: GraphicSelection, description: SelectionInfo): void {
		const box = this.boxOfThePlayer();
		if (!box) return;
		if (this.mediaPlayer && this.mediaPlayer.url !== description.url) this.dropThePlayer();
		if (!this.mediaPlayer) {
			this.mediaPlayer = new MediaPlayerSection(description, box);
			app.sectionContainer.addSection(this.mediaPlayer);
		}
		this.followThePlayer();
	},

	/** Keeps the player of a selected video over the selection. */
	followThePlayer(this: GraphicSelection): void {
		const box = this.mediaPlayer && this.boxOfThePlayer();
		if (box) this.mediaPlayer!.placeAt(box);
	},

	boxOfThePlayer(this: GraphicSelection): Range2D | undefined {
		// Who reads the slides below each other has only the server's report.
		if (RenderManager.drawsFromObjects() && !app.file.fileBasedView)
			return this.selectionSection && boxOfAll(this.selectedObjectIDs);
		return this.rectangle && rangeOf(this.rectangle);
	},

	dropThePlayer(this: GraphicSelection): void {
		if (this.mediaPlayer) app.sectionContainer.removeSection(this.mediaPlayer.name);
		this.mediaPlayer = undefined;
	},
};
