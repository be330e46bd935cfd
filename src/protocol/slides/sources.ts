/** The sources of a presentation: others from which it takes slides. The server opens them and passes questions on. */

import { sentAs } from '../delivery';
import {
	escapeToken,
	excerpt,
	jsonForm,
	MessageError,
	type MessageForm,
	optional,
	payloadOf,
	type TokenType,
	textForm,
	tokenForm,
	unescapeToken,
} from '../forms';

/** ← With it the page around the editor can add one more source, once. */
export const linkToken = textForm('linktoken:');

/** ← All of them, after each change. */
export const remoteLinks = jsonForm<RemoteLinkEntry[]>('remotelinks:');

/** How far the server has it open; empty while the storage hasn't named the file. */
export type SourceState =
	'' | 'available' | 'connected' | 'disconnected' | 'idle' | 'failed' | 'noaccess' | 'missing';

export interface RemoteLinkEntry {
	/** By which the storage always finds the file. */
	persistentLink?: string;
	name?: string;
	state?: SourceState;
	/** What has become of the search for a missing file: "pending", "resolved", "denied" or "failed". */
	access?: string;
	/** Why it has failed. */
	error?: string;
	lastModifiedTime?: string;
	/** The presentation has it in a list of its own. */
	kept?: boolean;
}

const sourceActions = ['subscribe', 'resolve', 'remove', 'keep', 'release'] as const;

/** → Opens a source, looks for a missing one, strikes it off the list, or has the presentation keep it in its own. */
export const remoteLink: MessageForm<{ action: (typeof sourceActions)[number]; link: string }> = {
	prefix: 'remotelink',
	write: ({ action, link }) => `remotelink ${action} ${escapeToken(link)}`,
	read(line) {
		const [name, link] = payloadOf(line, 'remotelink').split(' ');
		const action = sourceActions.find((known) => known === name);
		if (!action || !link) throw new MessageError(`Unreadable "remotelink": ${excerpt(line)}`);
		return { action, link: unescapeToken(link) };
	},
};

/** → A question to a source, in the words of a client. */
export const remoteCommand = sentAs('request', passedOn('remotedoc'));
/** ← Its answer. What follows that in a binary message comes along. */
export const remoteAnswer = passedOn('remotedoc:');

function passedOn(prefix: string): MessageForm<{ link: string; text: string }> {
	return {
		prefix,
		write: ({ link, text }) => `${prefix} ${escapeToken(link)} ${text}`,
		read(line) {
			const [, link, text] = /^(\S+) (.+)$/s.exec(payloadOf(line, prefix)) ?? [];
			if (!link) throw new MessageError(`Unreadable "${prefix}": ${excerpt(line)}`);
			return { link: unescapeToken(link), text };
		},
	};
}

// --- What a source is asked, beside "getslidesections" and pictures of its slides

export const getSourceInfo = 'getpresentationinfo';
export const sourceInfo = jsonForm<SourceInfo>('presentationinfo:');

/** Lengths are twips. */
export interface SourceInfo {
	docWidth: number;
	docHeight: number;
	slides: { part: string; name: string; guid: string }[];
}

const parts: TokenType<string[]> = { write: (ids) => ids.join(','), read: (list) => list.split(',') };

/** → Has these slides written to a file, or all; ← its name, which "insertslides" and "updateslidelinks" take. */
export const exportSlides = tokenForm('exportslides', { slides: optional(parts) });
export const exportedSlides = jsonForm<{ file?: string }>('exportslides:');
