/** What people often ask of a selection, kept under a name. */

import { _ } from '../../../core/translate';
import { h } from '../../../dom/markup';
import type { AIChatSidebar } from '../AIChatSidebar';
import { Picker } from '../voices/Picker';
import { DeleteQuestion, RecordChip, type RecordDraft, RecordForm } from '../voices/RecordForm';
import { type CustomPrompt, Voices } from '../voices/Voices';

/**
 * Both the add button here and the last row of the slash menu compare the number of stored prompts
 * with this.
 */
export const MAX_CUSTOM_PROMPTS = 20;
const MAX_PROMPT_TEXT_LEN = 2000;

export class PromptPicker extends Picker {
	constructor(panel: AIChatSidebar) {
		super(panel, 'prompt');
		this.chip.textContent = _('Add Prompts');
	}

	private get voices(): Voices {
		return this.panel.voices;
	}

	protected override openList(): void {
		const { customPrompts: prompts } = this.voices;
		// Names go into the label through a function, because in a plain replacement string
		// sequences such as $& would have a meaning of their own.
		const chips = prompts.map((prompt) => (
			<RecordChip
				text={prompt.name}
				label={_('Run prompt {0}').replace('{0}', () => prompt.name)}
				editLabel={_('Edit prompt')}
				onPress={() => this.run(prompt)}
				onEdit={() => this.openForm(prompt)}
			/>
		));
		const hint = prompts.length
			? _('Type / in the message box to run a prompt.')
			: _(
					'Save instructions you use often and run them on the selected text. Type / in the message box to run a prompt.',
				);
		const isFull = prompts.length >= MAX_CUSTOM_PROMPTS;
		this.show(
			(
				<div>
					<h3>{_('My prompts')}</h3>
					<p>{hint}</p>
					{prompts.length > 0 && <ul class="aichat-record-list">{chips}</ul>}
					<button type="button" class="ui-link" disabled={isFull} onClick={() => this.openForm()}>
						{_('+ Add a prompt')}
					</button>
				</div>
			) as HTMLElement,
		);
	}

	/**
	 * Closes the picker first, then leaves the rest to the panel: runOnSelection opens the panel
	 * and either sends the prompt with the selection or hints that nothing is selected. The slash
	 * menu runs its prompts through here, too.
	 */
	run({ prompt }: CustomPrompt): void {
		this.close();
		this.panel.runOnSelection(prompt);
	}

	/**
	 * The draft is a fresh object with copies of both texts, so the stored prompt stays as it is
	 * until the form is saved. Without a stored prompt both fields begin empty, and saving adds a
	 * new one.
	 */
	openForm(stored?: CustomPrompt): void {
		this.showForm({ name: stored?.name ?? '', text: stored?.prompt ?? '' }, stored);
	}

	/**
	 * One draft object goes through the form, the delete question and save. What save keeps is
	 * what that object holds at that moment.
	 */
	private showForm(draft: RecordDraft, stored?: CustomPrompt): void {
		const back = () => this.openList();
		// Only offered when there is a stored prompt, since onDelete gets undefined otherwise; the
		// assertions on stored rely on that.
		const ask = () => {
			// Opens the form again with the same draft rather than with the stored texts, so
			// changes already in the draft outlive the question.
			const cancel = () => this.showForm(draft, stored);
			const question = (
				<DeleteQuestion
					title={_('Delete prompt')}
					text={_('The prompt "{0}" will be deleted.').replace('{0}', () => stored!.name)}
					label={_('Delete prompt confirmation')}
					onDelete={() => this.keep(this.voices.customPrompts.filter(({ id }) => id !== stored!.id))}
					onCancel={cancel}
				/>
			);
			this.show(question, cancel);
		};
		const form = (
			<RecordForm
				texts={{
					title: stored ? _('Edit prompt') : _('New prompt'),
					name: _('Name'),
					nameLabel: _('Prompt name'),
					namePlaceholder: _('e.g. Meeting minutes'),
					text: _('What should AI do with the selected text?'),
					textLabel: _('Prompt instruction'),
					textPlaceholder: _('Turn the selected notes into meeting minutes with decisions and action items.'),
					save: _('Save prompt'),
					back: _('Back to prompts'),
					delete: _('Delete prompt'),
				}}
				draft={draft}
				longestText={MAX_PROMPT_TEXT_LEN}
				onSave={() => this.save(draft, stored)}
				onBack={back}
				onDelete={stored && ask}
			/>
		);
		this.show(form, back, form.querySelector('input'));
	}

	/**
	 * An edited prompt keeps its id and its place in the list, while a new one gets an id of its
	 * own and goes to the end. Name and text are trimmed on the way in.
	 */
	private save({ name, text }: RecordDraft, stored?: CustomPrompt): void {
		const { customPrompts } = this.voices;
		const prompt = { id: stored?.id ?? Voices.newId('prompt'), name: name.trim(), prompt: text.trim() };
		this.keep(
			stored
				? customPrompts.map((other) => (other.id === stored.id ? prompt : other))
				: [...customPrompts, prompt],
		);
	}

	/**
	 * Adding, editing and deleting all end here with a complete new list. It has to be assigned
	 * before it is saved and before openList, which reads the prompts again to draw the chips and
	 * to decide whether the add button is disabled.
	 */
	private keep(prompts: CustomPrompt[]): void {
		this.voices.customPrompts = prompts;
		this.voices.save('customPrompts');
		this.openList();
	}
}
