/** "/" and part of a name in the message box list the prompts that are meant. The keys and the focus stay in the box. */

import { _, _n } from '../../../core/translate';
import { h } from '../../../dom/markup';
import type { AIChatSidebar } from '../AIChatSidebar';
import type { CustomPrompt } from '../voices/Voices';
import { MAX_CUSTOM_PROMPTS, type PromptPicker } from './PromptPicker';

export class SlashMenu {
	private readonly list = (
		<div id="aichat-slash-menu" role="listbox" aria-label={_('Saved prompts')} hidden />
	) as HTMLElement;
	/** How many there are is read out alone; that there are none, everybody reads. */
	private readonly status = (<div role="status" />) as HTMLElement;
	/**
	 * In the order of the rows. An index equal to its length means the row that adds a prompt, for
	 * which there is no entry here.
	 */
	private matches: CustomPrompt[] = [];
	/** None of them at first: people choose. Behind the last one it adds a prompt. */
	private index = -1;
	/** It was closed, and stays so for this. */
	private query?: string;

	constructor(
		private readonly panel: AIChatSidebar,
		private readonly prompts: PromptPicker,
	) {
		const { input, pickers } = panel.screen;
		pickers.append(this.status, this.list);
		input.setAttribute('aria-controls', this.list.id);
		input.addEventListener('input', () => this.update());
		// Ahead of the box, which would send.
		input.addEventListener('keydown', (event) => this.onKey(event), { capture: true });
		input.addEventListener('blur', () => this.close());
	}

	private update(): void {
		// The slash must be the very first character, and since the dot stops at a line break,
		// text of several lines is no query. "/Min " becomes "min"; "/" alone becomes an empty
		// query, which every name includes, so all prompts are listed.
		const query = /^\/(.*)$/.exec(this.panel.screen.text)?.[1].trim().toLowerCase();
		// An unchanged query leaves everything alone: a menu closed with Escape stays closed, and
		// the chosen row is kept when only a space is added at the end.
		if (query === this.query) return;
		this.query = query;
		if (query === undefined) {
			this.close();
			return;
		}
		const { customPrompts } = this.panel.voices;
		const found = customPrompts.filter(({ name }) => name.toLowerCase().includes(query));
		const begins = ({ name }: CustomPrompt) => name.toLowerCase().startsWith(query);
		// Names that begin with the query come before those that merely contain it: for "min",
		// "Minutes" stands ahead of "Admin notes". Within both groups the stored order remains.
		this.matches = [...found.filter(begins), ...found.filter((prompt) => !begins(prompt))];
		this.index = -1;
		this.list.hidden = false;
		this.draw();
		const count = this.matches.length;
		this.status.className = count ? 'visuallyhidden' : 'aichat-slash-empty';
		this.status.textContent = count
			? _n('%n saved prompt', '%n saved prompts', count)
			: customPrompts.length
				? _('No saved prompt matches this name.')
				: _('You have no saved prompts yet.');
	}

	/**
	 * Leaves the query as it is, because update compares with it to keep a closed menu closed.
	 */
	private close(): void {
		this.list.hidden = true;
		this.status.textContent = '';
		this.panel.screen.input.removeAttribute('aria-activedescendant');
	}

	private draw(): void {
		const isFull = this.panel.voices.customPrompts.length >= MAX_CUSTOM_PROMPTS;
		const rows = [...this.matches.map(({ name }) => `/${name}`), _('+ Add a prompt')].map((text, i) => (
			<button
				type="button"
				id={`aichat-slash-${i}`}
				role="option"
				tabindex={-1}
				aria-selected={String(i === this.index)}
				aria-disabled={String(isFull && i === this.matches.length)}
				onMouseDown={(event) => {
					// The box keeps the focus.
					event.preventDefault();
					this.index = i;
					this.run();
				}}
			>
				{text}
			</button>
		));
		this.list.replaceChildren(...(rows as HTMLElement[]));
		const { input } = this.panel.screen;
		// The focus never moves to a row, so this attribute is what tells assistive technology
		// which one is chosen. The ids go by position and fit the rows just put in.
		if (this.index < 0) input.removeAttribute('aria-activedescendant');
		else input.setAttribute('aria-activedescendant', `aichat-slash-${this.index}`);
	}

	private onKey(event: KeyboardEvent): void {
		// While an input method is composing, Enter and the arrows belong to it. With Shift held,
		// keys go on to the box as usual.
		if (this.list.hidden || event.isComposing || event.shiftKey) return;
		// One more than the matches, for the row that adds a prompt. With two matches, Down goes
		// from -1 to 0, 1, 2 and back to 0; Up goes from -1 or 0 to 2.
		const count = this.matches.length + 1;
		if (event.key === 'ArrowDown') this.index = (this.index + 1) % count;
		else if (event.key === 'ArrowUp') this.index = this.index <= 0 ? count - 1 : this.index - 1;
		else if (event.key === 'Enter') this.run();
		else if (event.key === 'Escape') this.close();
		else return;
		// Only keys handled above get here. Enter is held back even when no row is chosen and run
		// does nothing, so a half-typed name isn't sent as a message.
		event.preventDefault();
		event.stopPropagation();
		if (!this.list.hidden) this.draw();
	}

	private run(): void {
		if (this.index < 0) return;
		const prompt = this.matches[this.index];
		// No prompt at this index means the add row, which does nothing once the list is full; the
		// menu stays open then.
		if (!prompt && this.panel.voices.customPrompts.length >= MAX_CUSTOM_PROMPTS) return;
		this.panel.screen.text = '';
		// Forgotten so that typing the same query again counts as a change and opens the menu.
		this.query = undefined;
		this.close();
		if (prompt) this.prompts.run(prompt);
		else this.prompts.openForm();
	}
}
