/**
 * Who writes an at sign and some letters in a comment is offered the people whom the host page knows by them, in a list
 * at the caret. The focus stays in the comment: the arrow keys choose, Enter and Tab take, and Escape closes the list.
 */

import { sanitizeUrl } from '@braintree/sanitize-url';
import { _ } from '../../core/translate';
import type { DocumentView } from '../../map/DocumentView';
import type { MapEvents } from '../../map/events';
import { chooseSuggestion, useSuggestionKey } from '../suggestions';
import './mention.css';

type Person = MapEvents['mentionlist']['list'][0];

/** The beginning of a name before the caret, which may have a second word. An e-mail address has none. */
const BEGUN = /(?<![^\s(])@(\p{L}[^\s@]*(?: [^\s@]+)?)$/u;
const COMMENT = '.vexa-annotation-textarea';
/** CSS pixels below the line. */
const GAP = 4;

interface Begun {
	box: HTMLElement;
	/** From the at sign to the caret. */
	range: Range;
	name: string;
}

export class Mention {
	private readonly list = document.createElement('div');
	private people: Person[] = [];
	/** What the host was last asked about. */
	private begun?: Begun;

	constructor(
		private readonly map: DocumentView,
		signal: AbortSignal,
	) {
		const { list } = this;
		list.id = 'mentionPopup';
		list.className = 'floating';
		list.popover = 'manual';
		list.role = 'listbox';
		list.ariaLabel = _('People');
		// Who presses there goes on writing.
		list.addEventListener('mousedown', (event) => event.preventDefault());
		list.addEventListener('click', ({ target }) => {
			const index = [...list.children].indexOf(target as Element);
			if (index >= 0) this.take(index);
		});
		signal.addEventListener('abort', () => list.remove());
		document.addEventListener('input', (event) => this.onInput(event), { signal });
		document.addEventListener('focusout', () => this.close(), { signal });
		// Ahead of the comment's own keys.
		window.addEventListener('keydown', (event) => this.onKey(event), { capture: true, signal });
		map.on('mentionlist', ({ list }) => this.offer(list), signal);
	}

	private onInput({ target }: Event): void {
		// Each letter of the document comes by here, and to ask where the caret is may lay out the page.
		const begun = (target as Element).closest(COMMENT) ? begunMention() : undefined;
		if (!begun) {
			if (this.begun) this.close();
			return;
		}
		this.begun = begun;
		// Enter may come before the next answer.
		if (this.people.length) this.offer(this.people.filter((person) => isCalled(person, begun.name)));
		const args = { type: 'autocomplete', text: begun.name } as const;
		this.map.fire('postMessage', { msgId: 'UI_Mention', args });
	}

	/** By then the writer may be elsewhere, or have written more of the name. */
	private offer(people: unknown): void {
		const { begun, list } = this;
		if (!begun) return;
		const known: Person[] = Array.isArray(people) ? people.filter(isPerson) : [];
		const rank = (person: Person) => Number(!isCalled(person, begun.name));
		this.people = known.sort((a, b) => rank(a) - rank(b));
		if (!this.people.length) {
			this.hide();
			return;
		}
		list.replaceChildren(...this.people.map(entry));
		// It belongs to the window that the comment is in.
		if (begun.box.nextElementSibling !== list) begun.box.after(list);
		list.togglePopover(true);
		this.place(begun.range.getBoundingClientRect());
		chooseSuggestion({ list, input: begun.box }, 0);
	}

	/** Below the name, or above it where there is no room. */
	private place({ left, top, bottom }: DOMRect): void {
		const { offsetWidth: width, offsetHeight: height, style } = this.list;
		const hasRoom = bottom + GAP + height <= (window.visualViewport?.height ?? innerHeight);
		style.left = `${Math.max(0, Math.min(left, innerWidth - width))}px`;
		style.top = `${hasRoom ? bottom + GAP : Math.max(0, top - GAP - height)}px`;
	}

	private close(): void {
		this.begun?.box.removeAttribute('aria-activedescendant');
		this.begun = undefined;
		this.people = [];
		this.hide();
	}

	/** Hides the list of people, unless it has gone with the comment that it stood in. */
	private hide(): void {
		if (this.list.isConnected) this.list.hidePopover();
	}

	private onKey(event: KeyboardEvent): void {
		const { begun, list } = this;
		if (!begun || !this.people.length) return;
		const [take, close] = [(index: number) => this.take(index), () => this.close()];
		useSuggestionKey(event, { list, input: begun.box, take, close });
	}

	/** A link to them takes the place of what is written of their name. */
	private take(index: number): void {
		const { username, profile } = this.people[index];
		const begun = begunMention();
		this.close();
		if (!begun) return;
		const link = document.createElement('a');
		link.href = sanitizeUrl(profile);
		link.textContent = `@${username}`;
		const space = document.createTextNode('\u00a0');
		begun.range.deleteContents();
		begun.range.insertNode(space);
		begun.range.insertNode(link);
		document.getSelection()?.collapse(space, 1);
	}
}

function begunMention(): Begun | undefined {
	const { anchorNode: node, anchorOffset: caret, isCollapsed } = document.getSelection() ?? {};
	const box = node?.parentElement?.closest<HTMLElement>(COMMENT);
	if (!isCollapsed || !(node instanceof Text) || !box || node.parentElement!.closest('a')) return undefined;
	const [written, name] = BEGUN.exec(node.data.slice(0, caret)) ?? [];
	if (!written) return undefined;
	const range = document.createRange();
	range.setStart(node, caret! - written.length);
	range.setEnd(node, caret!);
	return { box, range, name };
}

function isPerson(person: Partial<Person> | null): boolean {
	return [person?.username, person?.profile].every((text) => typeof text === 'string' && text !== '');
}

/** The host may also know them by something else, such as an address. */
function isCalled({ username }: Person, name: string): boolean {
	return username.toLowerCase().includes(name.toLowerCase());
}

function entry({ username }: Person, index: number): HTMLElement {
	const element = document.createElement('div');
	element.role = 'option';
	element.id = `mention-${index}`;
	element.textContent = username;
	return element;
}
