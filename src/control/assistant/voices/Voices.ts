/** How the assistant is to write, and what people often ask it: kept from one document to the next. */

import { _ } from '../../../core/translate';

export interface TonePreset {
	id: string;
	label: string;
	icon: string;
}

export interface CustomTone {
	id: string;
	name: string;
	/** An emoji. */
	icon: string;
	/** What it asks of the model. */
	description: string;
}

export interface CustomPrompt {
	id: string;
	name: string;
	prompt: string;
}

export const TONE_PRESETS: readonly TonePreset[] = [
	{ id: 'natural', label: _('Natural'), icon: '✨' },
	{ id: 'formal', label: _('Formal'), icon: '💼' },
	{ id: 'short', label: _('Short'), icon: '✂️' },
	{ id: 'friendly', label: _('Friendly'), icon: '😊' },
	{ id: 'professional', label: _('Professional'), icon: '🎯' },
	{ id: 'casual', label: _('Casual'), icon: '💬' },
];

const DEFAULT_TONE_ICONS = ['😊', '✨', '💼', '🎯', '💬', '📝', '🔥', '🧘'];

const keys = {
	customTones: 'aichat.customTones',
	recentIcons: 'aichat.toneIconRecents',
	selectedTone: 'aichat.selectedTone',
	emojify: 'aichat.emojify',
	customPrompts: 'aichat.customPrompts',
};

export class Voices {
	customTones = readRecords<CustomTone>(keys.customTones, ['id', 'name', 'icon', 'description']);
	customPrompts = readRecords<CustomPrompt>(keys.customPrompts, ['id', 'name', 'prompt']);
	/** The last ones that tones were given. */
	recentIcons = readIcons();
	/** Of a preset or of one's own; none when it is null. */
	selectedTone: string | null;
	emojify = window.prefs.getBoolean(keys.emojify);

	constructor() {
		const stored = window.prefs.get(keys.selectedTone, '');
		this.selectedTone = this.isKnownToneId(stored) ? stored : null;
	}

	isKnownToneId(id: string): boolean {
		return TONE_PRESETS.some((preset) => preset.id === id) || this.findCustomTone(id) !== undefined;
	}

	findCustomTone(id: string | null): CustomTone | undefined {
		return this.customTones.find((tone) => tone.id === id);
	}

	/** As a request has it. */
	get asked(): { tone: string | null; customToneDescription?: string; emojify: boolean } {
		const { selectedTone, emojify } = this;
		const custom = this.findCustomTone(selectedTone);
		if (!custom) return { tone: selectedTone, emojify };
		return { tone: 'custom', customToneDescription: custom.description, emojify };
	}

	selectTone(id: string | null): void {
		this.selectedTone = id;
		// The server keeps what a page no longer names.
		window.prefs.set(keys.selectedTone, id ?? '');
	}

	setEmojify(isOn: boolean): void {
		this.emojify = isOn;
		window.prefs.set(keys.emojify, String(isOn));
	}

	/** For the next document they are there again. */
	forgetForNow(): void {
		this.selectedTone = null;
		this.emojify = false;
	}

	save(list: 'customTones' | 'customPrompts' | 'recentIcons'): void {
		window.prefs.set(keys[list], JSON.stringify(this[list]));
	}

	static newId(kind: 'tone' | 'prompt'): string {
		const random = () => Math.random().toString(36).slice(2, 10);
		return `${kind}-${globalThis.crypto.randomUUID?.() ?? `${Date.now().toString(36)}-${random()}`}`;
	}
}

/** What was stored may come from anywhere. */
function readList(key: string): unknown[] {
	try {
		const list = JSON.parse(window.prefs.get(key, '[]'));
		return Array.isArray(list) ? list : [];
	} catch {
		return [];
	}
}

function readRecords<Kept>(key: string, fields: readonly (keyof Kept & string)[]): Kept[] {
	const isWhole = (entry: unknown) =>
		fields.every((field) => typeof (entry as Record<string, unknown> | null)?.[field] === 'string');
	return readList(key).filter(isWhole) as Kept[];
}

function readIcons(): string[] {
	const icons = readList(keys.recentIcons);
	const isWhole =
		icons.length === DEFAULT_TONE_ICONS.length && icons.every((icon) => typeof icon === 'string');
	return isWhole ? (icons as string[]) : [...DEFAULT_TONE_ICONS];
}
