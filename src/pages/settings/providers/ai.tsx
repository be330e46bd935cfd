/** Who answers when people ask the assistant: the server's provider, or one of their own. */

import { _ } from '../../../core/translate';
import { h } from '../../../dom/markup';
import { checkbox, createSelectField, note, placeholderFor, secretField, textField } from '../fields';
import type { SharedSettingsPage } from '../SharedSettingsPage';
import type { SettingsSection } from '../sections';
import type { ViewSettingsRecord } from '../viewSettings';
import { fetchModels } from './models';

const IMAGE_SIZES = ['1024x1024', '1024x1536', '1536x1024'];

/** The members of the record that a provider has. */
interface Names {
	kind: 'text' | 'image';
	url: 'aiProviderURL' | 'aiImageProviderURL';
	key: 'aiProviderAPIKey' | 'aiImageProviderAPIKey';
	model: 'aiProviderModel' | 'aiImageModel';
}

const textNames: Names = {
	kind: 'text',
	url: 'aiProviderURL',
	key: 'aiProviderAPIKey',
	model: 'aiProviderModel',
};
const imageNames: Names = {
	kind: 'image',
	url: 'aiImageProviderURL',
	key: 'aiImageProviderAPIKey',
	model: 'aiImageModel',
};

export const aiSection: SettingsSection = {
	id: 'ai-section',
	title: _('AI Assistant'),
	isOffered: ({ variables }) => variables.disableAiSettings !== 'true',
	make(page) {
		const hadProvider = page.view.aiProviderURL !== '';
		const own = createAISettingsBlock(page);
		own.hidden = !hadProvider;
		const useServers = (isServers: boolean) => {
			own.hidden = isServers;
			if (isServers) resetAIProviders(page.view, own);
			else own.querySelector('input')?.focus();
		};
		return (
			<div>
				{checkbox('ai-use-server', _('Use the AI provider set on the server'), !hadProvider, useServers)}
				{own}
			</div>
		);
	},
	save({ view, storedView, saved }) {
		saved.aiJustConfigured = !storedView.aiProviderURL && view.aiProviderURL !== '';
		saved.aiKeyMissing = !view.aiProviderAPIKey && !view.aiProviderAPIKeyStored;
	},
};

function createAISettingsBlock(page: SharedSettingsPage): HTMLElement {
	const { view } = page;
	const isSame = !view.aiImageProviderURL;
	const imageFields = (
		<div id="aiImageProviderFields">{createProvider(page, imageNames)}</div>
	) as HTMLElement;
	imageFields.hidden = isSame;
	const followText = (isSameNow: boolean) => {
		imageFields.hidden = isSameNow;
		if (isSameNow) view.aiImageProviderURL = view.aiImageProviderAPIKey = '';
	};
	return (
		<div id="ai-settings-container">
			{note(
				_(
					'Use your own AI provider instead of the one set up by your administrator. This applies only to you.',
				),
			)}
			<h3>{_('Text generation')}</h3>
			{createProvider(page, textNames)}
			{note(
				_(
					'To edit documents, pick a model with tool calling, e.g. gpt-4o or llama3.1. Models without it (e.g. base llama3, gemma) can still chat but cannot use document tools.',
				),
			)}
			<h3>{_('Image generation')}</h3>
			{checkbox('aiImageSameAsText-input', _('Same as text provider'), isSame, followText)}
			{imageFields}
			{createImageSizeField(view)}
			{createRequestTimeoutField(view)}
		</div>
	) as HTMLElement;
}

/** Its address, its key, and the models that it has. */
function createProvider({ view, server }: SharedSettingsPage, { kind, url, key, model }: Names): HTMLElement {
	const stored = { address: view[url], hasKey: view[`${key}Stored`] };
	const state = (<span role="status" class="note" />) as HTMLElement;
	const choices = (<datalist id={`${model}-choices`} />) as HTMLElement;
	const modelField = textField(model, _('Model'), view[model], (value) => {
		view[model] = value;
	});
	modelField.querySelector('input')!.setAttribute('list', choices.id);
	const keyField = secretField(key, _('API key'), stored.hasKey, (value) => {
		view[key] = value;
	});
	let questions = 0;
	const ask = async () => {
		const question = ++questions;
		// Providers answer as slowly as they like.
		const isLatest = () => question === questions;
		state.textContent = '';
		if (!view[url] || !(view[key] || view[`${key}Stored`])) return;
		state.textContent = _('Fetching models...');
		try {
			const names = await fetchModels(server, view[url], view[key], kind);
			if (!isLatest()) return;
			choices.replaceChildren(...names.map((name) => new Option(name, name)));
			state.textContent = _('Fetch models to select');
			modelField.querySelector('input')!.value ||= view[model] ||= names[0];
			state.textContent = '';
		} catch (error) {
			if (isLatest()) state.textContent = (error as Error).message;
		}
	};
	const fields = (
		<div>
			{textField(
				url,
				_('API URL'),
				view[url],
				(value) => {
					view[url] = value;
					// The key stays with the address that it came with: another one needs its own.
					view[`${key}Stored`] = stored.hasKey && value === stored.address;
					keyField.querySelector('input')!.placeholder = placeholderFor(view[`${key}Stored`]);
				},
				{ placeholder: 'https://' },
			)}
			{keyField}
			{modelField}
			{choices}
			{state}
		</div>
	) as HTMLElement;
	// Once both are there.
	fields.addEventListener('change', ({ target }) => {
		const { id } = target as HTMLElement;
		if (id === url || id === key) void ask();
	});
	void ask();
	return fields;
}

function createImageSizeField(view: ViewSettingsRecord): HTMLElement {
	const sizes = [...new Set([...IMAGE_SIZES, view.aiImageSize || IMAGE_SIZES[0]])];
	const options = sizes.map((value) => ({ value, label: value.replace('x', ' × ') }));
	const selected = view.aiImageSize || IMAGE_SIZES[0];
	return createSelectField(
		'aiImageSizecontainer',
		_('Image size'),
		'aiImageSize',
		options,
		selected,
		(size) => {
			view.aiImageSize = size;
		},
	);
}

function createRequestTimeoutField(view: ViewSettingsRecord): HTMLElement {
	return textField(
		'aiRequestTimeout',
		_('Request timeout'),
		view.aiRequestTimeout,
		(value) => {
			view.aiRequestTimeout = value;
		},
		{ type: 'number', placeholder: '300', min: '10', unit: _('seconds') },
	);
}

/** The server's provider counts again, and none of one's own is kept. */
function resetAIProviders(view: ViewSettingsRecord, block: HTMLElement): void {
	for (const { url, key, model } of [textNames, imageNames]) {
		view[url] = view[key] = view[model] = '';
		view[`${key}Stored`] = false;
	}
	for (const input of block.querySelectorAll<HTMLInputElement>('input:not([type="checkbox"])'))
		input.value = '';
}
