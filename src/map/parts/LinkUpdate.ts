/** Brings in what is new in other files: in those that slides follow, or that the chapters of a text are read from. */

import { app } from '../../core/app';
import { checkLinkedFiles, refreshLinkedFiles } from '../../protocol/files';
import type { DocumentView } from '../DocumentView';

export type LinkTarget =
	/** What follows another presentation: a slide, a section, or a presentation within this one. */
	| { kind: 'slides'; id: string }
	/** All that follows a source. */
	| { kind: 'source'; source: string }
	| { kind: 'chapter'; id: string };

export const LinkUpdate = {
	update(map: DocumentView, target: LinkTarget): void {
		if (target.kind === 'slides') map.slideLinks?.update(target.id);
		else if (target.kind === 'source') map.slideLinks?.updateSource(target.source);
		else if (target.kind === 'chapter') {
			app.socket.sendMessage(refreshLinkedFiles.write({ id: target.id }));
		}
	},

	updateAll(map: DocumentView): void {
		if (map.getDocType() !== 'text') map.slideLinks?.updateAll();
		else if (map.isEditMode() && app.linkedFileStatus?.length) {
			app.socket.sendMessage(refreshLinkedFiles.write({}));
		}
	},

	/** Only looks whether the files are there. */
	checkFiles(): void {
		app.socket.sendMessage(checkLinkedFiles);
	},
};
