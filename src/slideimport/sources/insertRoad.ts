/** The way of picked slides into the presentation: their source writes them to a file, from which the server takes them. */

import type { SlideImportPane } from '../pane/SlideImportPane';

export const insertRoad = {
	/** Whatever people do meanwhile, the file is for this insert only. */
	async onExportWanted(this: SlideImportPane): Promise<void> {
		const { session } = this;
		const pending = session.getPendingInsert();
		if (!pending) return;
		const source = this.findSource(pending.source);
		const parts = pending.slides.flatMap((slide) => source?.slideParts[slide] || []);
		const isSection = session.insertAsSection && !pending.whole && source;
		const section = (isSection && this.wholeSectionOf(source, pending.slides)) || null;
		const canAsk = source && (pending.whole || parts.length > 0);
		const file = canAsk ? await this.exports.write(source.key, pending.whole ? undefined : parts) : '';
		if (session.getPendingInsert() !== pending) return;
		if (file) session.insertStaged(file, section);
		else session.exportFailed();
	},
};
