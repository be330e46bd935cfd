/** The view "export": the formats in which the document can be had as a file. */

import { app } from '../../core/app';
import { _ } from '../../core/translate';
import { h } from '../../dom/markup';
import type { DocumentView } from '../../map/DocumentView';
import { fileNameIn } from './recentDocuments';
import { publishBuilders, sectionHeader } from './shared';
import type { BackstageShell } from './shell';

interface ExportOption {
	/** Such as "downloadas-epub" or "exportpdf". */
	action: string;
	command?: string;
	text: string;
}

/**
 * Offers the visible formats only, and gives them no `command`, so exportBy chooses by the action
 * alone.
 */
export function exportView({ map, controller }: BackstageShell): HTMLElement {
	const options = app.exportFormats
		.filter(({ visible }) => visible)
		.map(({ downloadId, label }) => ({ action: downloadId, text: label }));
	const exportBy = (action: string) => {
		controller.hide();
		// The dispatcher comes first; the fallback is for actions it has no entry for. Either way
		// the backstage is told to hide before.
		if (app.dispatcher.actionsMap.has(action)) app.dispatcher.dispatch(action);
		else handleExportFallback(map, action);
	};
	return (
		<div class="backstage-export">
			{sectionHeader(_('Export'), _('Save a copy of the document in another format.'))}
			{exportGrid(options, exportBy)}
		</div>
	);
}

/** For what no action of the client does. */
export function handleExportFallback(map: DocumentView, action: string): void {
	// `downloadas-epub` gives epub; an action that fits neither form gives undefined and ends in
	// the log.
	const format = action === 'exportdirectpdf' ? 'pdf' : /^downloadas-(.*)$/s.exec(action)?.[1];
	if (format === undefined) app.console.error(`something want wrong with this action: ${action}`);
	else map.downloadAs(`${baseFileName(map)}.${format}`, format);
}

/** Without its extension. */
function baseFileName({ wopi, options }: DocumentView): string {
	// An empty BaseFileName counts as missing, too.
	const name = wopi.BaseFileName || fileNameIn(options.doc);
	// The dot needs a character before it: My.letter.odt becomes My.letter, while .profile stays.
	// A name that is empty ends as document.
	return name.replace(/(?<=.)\.[^.]*$/s, '') || 'document';
}

export function exportGrid(
	options: readonly ExportOption[],
	onExport: (action: string, command?: string) => void,
): HTMLElement {
	return (
		<div class="backstage-formats-grid">
			{options.map(({ action, command, text }) => (
				<button type="button" class="backstage-format-card" onClick={() => onExport(action, command)}>
					<span class="format-icon">{badgeOf(action)}</span>
					<span class="format-description">{text}</span>
				</button>
			))}
		</div>
	);
}

/**
 * The longer prefix exportdirect must stand before export, or exportdirectpdf would give DIRECTPDF
 * instead of PDF. Other actions get an empty text.
 */
const badgeOf = (action: string): string =>
	(/^(?:downloadas-|exportdirect|export)(.*)$/s.exec(action)?.[1] ?? '').toUpperCase();

publishBuilders({ exportGrid });
