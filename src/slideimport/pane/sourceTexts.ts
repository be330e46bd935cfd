/** What the import pane says about a source: how it stands with it, and what can be done when it shows no slides. */

import { app } from '../../core/app';
import { _, _n } from '../../core/translate';
import { LinkStatus } from '../links/LinkStatus';
import type { SlideImportSource } from '../sources/SlideImportSource';
import { fill } from './fill';
import type { SlideImportPane } from './SlideImportPane';

export interface SourceBadge {
	/** Names its colour. */
	kind: string;
	label: string;
}

export interface RecoveryAction {
	text: string;
	run(): void;
}

/** "linked": the presentation follows the whole file, and so has it in its own list. */
type KeepState = 'none' | 'offered' | 'kept' | 'linked';

export const sourceTexts = {
	// The first case that fits wins, so the order is the ranking: reading, a problem, closed, then
	// how the links stand.
	sourceBadge(this: SlideImportPane, source: SlideImportSource): SourceBadge {
		const { state, asked, opening, key } = source;
		const links = this.map.slideLinks!;
		if (opening) return { kind: 'checking', label: _('Checking...') };
		const problem = LinkStatus.problemBadge(state);
		if (problem) return problem;
		if (state === 'idle') return { kind: 'idle', label: _('Closed') };
		if (links.linkedSourceOf(source)) {
			// Looked at before the lost connection, so a count of 2 gives "2 changed" and the
			// state isn't asked any more.
			const changed = links.countOutdatedSlidesFrom(key);
			if (changed) return { kind: 'outdated', label: fill(_('{0} changed'), changed) };
			if (state === 'disconnected') return { kind: 'disconnected', label: _('Disconnected') };
			return { kind: 'linked', label: _('Linked') };
		}
		return asked
			? { kind: 'unlinked', label: _('Not linked') }
			: { kind: 'unchecked', label: _('Not checked') };
	},

	/** How many slides it has, and how many of them are here and follow it. */
	slideCountText(this: SlideImportPane, { key, slides }: SlideImportSource): string {
		const linked = this.map.slideLinks!.countSlidesFrom(key);
		// Without its slides there is no total to set the linked ones against. With 8 slides of
		// which 3 are linked the text is "3 of 8", with none linked "8 slides".
		if (!slides.length) return '';
		return linked ? fill(_('{0} of {1}'), linked, slides.length) : _n('%n slide', '%n slides', slides.length);
	},

	/** In the place of its slides. */
	sourceMessage(this: SlideImportPane, source: SlideImportSource): string {
		const { state, access, error, opening, slides } = source;
		// Slides that have been read stay in view whatever the state is now, so a message is due
		// only without them.
		if (slides.length) return '';
		if (opening) return _('Reading the slides...');
		if (state === 'missing') return missingText(access, this.map.slideLinks!.linkedSourceOf(source) !== '');
		if (state === 'noaccess') return _('This file is here. You do not have permission to open it.');
		if (state === 'failed') {
			return error === 'cycledetected'
				? _('Slides cannot be linked from this file: the link would lead back to this presentation.')
				: _('This file could not be read this time.');
		}
		if (state === 'idle') {
			return _('This file was closed after a time without use. Reload the slides to show them again.');
		}
		// Left are states such as 'connected', where the answer with the slides hasn't come yet.
		return _('Reading the slides...');
	},

	// Each offer has its own condition, so several can stand together, or none at all. After
	// 'cycledetected' no reload is offered, since the link would still lead back.
	sourceRecovery(this: SlideImportPane, source: SlideImportSource): RecoveryAction[] {
		const { state, error } = source;
		const actions: (RecoveryAction | false)[] = [
			state === 'missing' &&
				app.linkToken !== undefined && { text: _('Choose file…'), run: () => this.browseForImport(source) },
			this.canLookAgain(source) && { text: _('Try again'), run: () => this.lookAgain(source) },
			this.opensOnRequest(source) &&
				error !== 'cycledetected' && { text: _('Reload slides'), run: () => this.reloadSource(source) },
		];
		return actions.filter((action) => action !== false);
	},

	// 'linked' is looked for before 'kept', so a file that is both shows as linked. `degraded`
	// withholds only the offer; a file that is already kept or linked stays so.
	keepState(this: SlideImportPane, source: SlideImportSource): KeepState {
		const { persistentLink } = source;
		const links = this.map.slideLinks!;
		if (!persistentLink || !this.session.formatKeepsLinks()) return 'none';
		if (links.isLinkedAsWhole(persistentLink)) return 'linked';
		if (links.isKept(persistentLink)) return 'kept';
		return this.degraded(source) ? 'none' : 'offered';
	},
};

/** `access` is what has become of the search for it. */
function missingText(access: string, isLinked: boolean): string {
	// While the search runs nothing is said about its outcome, for linked sources and others
	// alike.
	if (access === 'pending') return _('Looking for the file...');
	// With links the slides are already in the presentation, so these texts speak of their origin,
	// and the ones further down of the import.
	if (isLinked) {
		if (access === 'denied') {
			return _(
				'The slides are in this presentation. You do not have permission to open the file they came from.',
			);
		}
		return access === 'failed'
			? _('The slides are in this presentation. Looking for the file they came from did not work this time.')
			: _("Original file can't be found. Choose it again to keep your slides up to date.");
	}
	if (access === 'denied') {
		return _('This file is listed in the presentation. You do not have permission to open it.');
	}
	// Any value besides 'pending', 'denied' and 'failed' ends in the text that the file can't be
	// found, as it does for linked ones.
	return access === 'failed'
		? _('This file is listed in the presentation. Looking for it did not work this time.')
		: _(
				"This file is listed in the presentation, but it can't be found. Choose it again to import its slides.",
			);
}
