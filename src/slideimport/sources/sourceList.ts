/** The sources of the import pane: it follows the server's list, opens them, and asks what is in them. */

import { app } from '../../core/app';
import { unescapeToken } from '../../protocol/forms';
import { getSlideSections } from '../../protocol/parts';
import { getSourceInfo } from '../../protocol/slides/sources';
import { LinkStatus } from '../links/LinkStatus';
import type { SlideImportPane } from '../pane/SlideImportPane';
import { SlideImportSession } from './SlideImportSession';
import { newSource, type SlideImportSource } from './SlideImportSource';

/**
 * `refreshSources` runs through the server's list and brings the pane's sources in line with it;
 * `askSource` then takes each wanted one a step further, from opening to asking for its content.
 * The flags `asked`, `opening` and `outdated` on each source remember how far that is, so that
 * repeated lists don't repeat requests. The methods run with the pane as `this`, and share its
 * `sources`, `activeKey` and `picks`.
 */
export const sourceList = {
	refreshSources(this: SlideImportPane): void {
		const sources = new Map<string, SlideImportSource>();
		for (const entry of app.remoteLinks ?? []) {
			const { persistentLink, lastModifiedTime = '' } = entry;
			if (!persistentLink || sources.has(persistentLink)) continue;
			// A source already known keeps its object, and with it its slides, its thumbnails and
			// whether it is expanded. Only a new link uses up an id.
			const source = this.findSource(persistentLink) ?? newSource(this.nextSourceId++, persistentLink, entry);
			const { access = '', state = '', error = '' } = entry;
			Object.assign(source, { name: SlideImportSession.documentName(entry), access, state, error });
			// While the state is still one of these two, the request to open has had no outcome
			// yet, and clearing the flag would let `askSource` send it again.
			if (state !== 'available' && state !== 'disconnected') source.opening = false;
			// This comes before the check for a save: `forget` takes back `asked`, so a source
			// that has gone isn't marked as outdated as well.
			if (state !== 'connected' && (source.asked || source.outdated)) this.forget(source);
			const isSaved =
				source.lastModifiedTime && !LinkStatus.sameTime(source.lastModifiedTime, lastModifiedTime);
			if (source.asked && isSaved) {
				// Taking back `asked` lets `askSource` put its questions again, while the old
				// slides stay until the answer replaces them.
				source.asked = false;
				source.outdated = true;
			}
			source.lastModifiedTime = lastModifiedTime;
			sources.set(persistentLink, source);
		}
		// The new list must be in place before `activeSource` is called, as that searches it.
		this.sources = [...sources.values()];
		for (const key of this.picks.keys()) if (!sources.has(key)) this.picks.delete(key);

		const active = this.activeSource();
		if (this.activeKey && (!active || this.degraded(active))) {
			// The key is emptied first because `loseSource` fires events, and whoever listens
			// should find no active source any more.
			this.activeKey = '';
			this.session.loseSource();
		}
		const [first] = this.sources;
		// This happens once, so later lists don't expand again what people have closed.
		if (first && !this.openedFirstSource) {
			this.openedFirstSource = true;
			this.expandSource(first);
		}
		// `expandSource` may have asked the first source just now; `asked` or `opening` then keeps
		// this from doing it twice.
		for (const source of this.sources) if (source.expanded || this.isActive(source)) this.askSource(source);
	},

	findSource(this: SlideImportPane, persistentLink: string): SlideImportSource | undefined {
		return this.sources.find(({ key }) => key === persistentLink);
	},

	activeSource(this: SlideImportPane): SlideImportSource | undefined {
		return this.findSource(this.activeKey);
	},

	isActive(this: SlideImportPane, { key }: SlideImportSource): boolean {
		return key === this.activeKey;
	},

	/** It shows no slides, and waiting won't change that. */
	degraded(this: SlideImportPane, { state }: SlideImportSource): boolean {
		return ['missing', 'noaccess', 'failed', 'idle'].includes(state);
	},

	/** Only when somebody wants it. */
	opensOnRequest(this: SlideImportPane, { state }: SlideImportSource): boolean {
		return state === 'failed' || state === 'idle';
	},

	canShowSlides(this: SlideImportPane, { state }: SlideImportSource): boolean {
		return state !== 'missing';
	},

	forget(this: SlideImportPane, source: SlideImportSource): void {
		// Name, state and `expanded` stay. The picks of the active source aren't touched here,
		// since they are in the session.
		Object.assign(source, {
			...{ asked: false, opening: false, outdated: false },
			...{ docWidth: 0, docHeight: 0, slideParts: [], slides: [], sections: [] },
		});
		source.thumbnails.clear();
		this.picks.delete(source.key);
	},

	askSource(this: SlideImportPane, source: SlideImportSource, again = false): void {
		const { state } = source;
		if (state === 'connected') {
			if (source.asked) return;
			// Set before the answers are there, so that another list in the meantime doesn't send
			// the questions again.
			source.asked = true;
			this.sendRemoteCommand(source, getSourceInfo);
			this.sendRemoteCommand(source, getSlideSections);
			return;
		}
		// A source that is available or disconnected is opened without further ado, one that has
		// failed or is idle only with `again`. `opening` holds back a second request until the
		// list shows an outcome.
		const isOpenable = state === 'available' || state === 'disconnected';
		if (source.opening || !(isOpenable || (again && this.opensOnRequest(source)))) return;
		source.opening = true;
		SlideImportSession.subscribeRemoteLink(source.persistentLink);
	},

	/** After a cut the answers are lost, or the questions. */
	askAgain(this: SlideImportPane): void {
		for (const source of this.sources) {
			if (!source.asked) continue;
			// Without this `askSource` would return at once for a connected source.
			source.asked = false;
			this.askSource(source);
			this.loadMissingThumbnails(source);
		}
	},

	sendRemoteCommand(this: SlideImportPane, { persistentLink }: SlideImportSource, command: string): void {
		SlideImportSession.sendRemoteCommand(persistentLink, command);
	},

	expandSource(this: SlideImportPane, source: SlideImportSource): void {
		source.expanded = true;
		this.scrollRowToTop = source.key;
		// A source without slides is expanded but not made active, so the one before stays in use
		// with its picks.
		if (this.degraded(source)) return;
		this.activate(source);
		this.askSource(source);
		this.loadMissingThumbnails(source);
	},

	reloadSource(this: SlideImportPane, source: SlideImportSource): void {
		// This also takes back `asked` and `opening`, either of which would stop the request
		// below.
		this.forget(source);
		if (this.isActive(source)) {
			this.session.slideCount = 0;
			this.session.clearSelection();
		}
		this.askSource(source, true);
		this.redraw();
	},

	/** Its picks are those that an insert takes. The picks of the one before are kept. */
	activate(this: SlideImportPane, source: SlideImportSource): void {
		if (this.isActive(source)) return;
		const { session, picks } = this;
		// A copy is needed: the session has one set for good, and `setSelection` below empties it.
		if (this.activeKey) picks.set(this.activeKey, new Set(session.selection));
		this.activeKey = source.key;
		this.focusIndex = 0;
		this.anchorIndex = 0;
		session.setSelection(picks.get(source.key) ?? []);
		session.slideCount = source.slides.length;
		// `setSource` puts the session back to opening, so `slidesShown` has to follow it. Slides
		// known from before make it ready at once; otherwise `onRemotePresentationInfo` does so
		// when they arrive.
		session.setSource(source.persistentLink);
		if (source.slides.length) session.slidesShown();
	},

	canLookAgain(this: SlideImportPane, { state, persistentLink, access }: SlideImportSource): boolean {
		return state === 'missing' && persistentLink !== '' && !['', 'pending', 'resolved'].includes(access);
	},

	lookAgain(this: SlideImportPane, source: SlideImportSource): void {
		if (this.canLookAgain(source)) SlideImportSession.resolveRemoteLink(source.persistentLink);
	},

	/** The page around the editor has people choose a presentation, and tells the server; for a missing one, the same again. */
	browseForImport(this: SlideImportPane, source?: SlideImportSource): void {
		if (!app.linkToken) return;
		const wopiSrc = unescapeToken(this.map.options.wopiSrc);
		this.map.fire('postMessage', {
			msgId: 'UI_GetPermanentLink',
			args: {
				Nonce: app.linkToken,
				WOPISrc: wopiSrc,
				Endpoint: window.makeHttpUrl(`/vexa/links?WOPISrc=${encodeURIComponent(wopiSrc)}`),
				MimeTypeFilter: app.QFUtil.presentationMimeFilter,
				...(source && { PersistentLink: source.persistentLink }),
			},
		});
	},

	removeFromList(this: SlideImportPane, { persistentLink, name }: SlideImportSource): void {
		if (!persistentLink) return;
		// The server and the page around the editor are both told. The source stays in `sources`
		// until a list comes without it.
		SlideImportSession.removeRemoteLink(persistentLink);
		const Link = { PersistentLink: persistentLink, BaseFileName: name };
		const args = { WOPISrc: unescapeToken(this.map.options.wopiSrc), Link };
		this.map.fire('postMessage', { msgId: 'UI_RemovePermanentLink', args });
	},
};
