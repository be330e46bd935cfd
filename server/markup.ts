/** HTML and XML, as others write them and as we do. */

import { type Handler, Parser } from 'htmlparser2';
import { MessageError } from '../src/protocol/forms';

/** Elements in each other. The parser gets slower with each of them, and nobody else is answered meanwhile. */
const DEEPEST = 2000;

export function readMarkup(html: string, handler: Partial<Handler>): void {
	let depth = 0;
	const parser = new Parser({
		...handler,
		onopentag(...element) {
			if (++depth > DEEPEST) throw new MessageError('Passed over HTML that is nested too deeply');
			handler.onopentag?.(...element);
		},
		onclosetag(...element) {
			depth--;
			handler.onclosetag?.(...element);
		},
	});
	parser.end(html);
}

/** XML has no place for most control characters, however they are written. */
export function escapeMarkup(text: string): string {
	return text
		.replace(/[^\P{Cc}\t\n]/gu, '')
		.replace(/[&<>"\n]/g, (character) => `&#${character.charCodeAt(0)};`);
}
