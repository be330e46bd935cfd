/**
 * What a new document can begin with: the templates of the app, and those that people have added themselves, which are
 * kept in the browser with their files. And which of all these are favourites.
 */

import { iconAddresses } from '../../../app/icons/iconAddresses';
import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import { type TemplateType, templateTypeOf } from '../documentTypes';
import { dataAddressOf } from '../opening';
import { fileNameIn } from '../recentDocuments';
import { changeList, hasId, newId, readList } from '../storedLists';
import type { Template } from './templateCard';

/** A file that may become a template. */
export interface PickedFile {
	fileName: string;
	/** Empty when it can't be one. */
	type: TemplateType | '';
	/** Bytes. */
	size: number;
	content: Blob;
}

const TEMPLATES_KEY = 'druv.userTemplates';
const FAVORITES_KEY = 'druv.favoriteTemplates';

const endings: Record<TemplateType, readonly string[]> = {
	pennar: ['odt', 'ott', 'fodt', 'doc', 'dot', 'docx', 'dotx', 'rtf', 'txt'],
	tavlo: ['ods', 'ots', 'fods', 'xls', 'xlt', 'xlsx', 'xltx', 'csv'],
	slidra: ['odp', 'otp', 'fodp', 'ppt', 'pot', 'pptx', 'potx', 'slides'],
	sketo: ['odg', 'otg', 'fodg', 'drawing'],
};

const templateTypes = Object.values(templateTypeOf);

/** For the browser's dialog. */
export const templateFiles = Object.values(endings)
	.flat()
	.map((ending) => `.${ending}`)
	.join();

export function pickedFile(file: File): PickedFile {
	const ending = endingOf(file.name).slice(1).toLowerCase();
	const type = templateTypes.find((type) => endings[type].includes(ending)) ?? '';
	return { fileName: file.name, type, size: file.size, content: file };
}

/** A dot at the beginning hides a file, and ends no name. */
export const withoutEnding = (fileName: string): string => fileName.replace(/(?<=.)\.[^.]*$/s, '');

const endingOf = (fileName: string): string => fileName.slice(withoutEnding(fileName).length);

/** What a document that begins with it is called. Templates of accounts have only their file's address to tell its type. */
export const newFileName = ({ name, basename, path }: Template): string =>
	basename === name ? name + endingOf(fileNameIn(path)) : basename;

// --- The app's own

interface AppTemplates {
	builtIn: readonly Template[];
	blank: readonly Template[];
}

/** None before they have come. */
let appTemplates: AppTemplates | undefined;

export const templatesOfApp = (): AppTemplates | undefined => appTemplates;

/** An app without templates still has those that people add. */
export async function loadTemplates(): Promise<void> {
	const address = new URL(iconAddresses.getURL('templates/index.json'), document.baseURI);
	const listed: unknown[] = [];
	try {
		const answer = await fetch(address);
		if (!answer.ok) throw new Error(`HTTP status ${answer.status}`);
		const index: unknown = await answer.json();
		if (!Array.isArray(index)) throw new TypeError('The index is no list.');
		listed.push(...index);
	} catch (error) {
		app.console.warn('The templates could not be read:', error);
	}
	const whole = (path: string) => new URL(path, new URL('..', address)).href;
	const all = listed.filter(isTemplate).map((template) => ({
		...template,
		path: whole(template.path),
		preview: template.preview && whole(template.preview),
		previewFallbacks: template.previewFallbacks?.map(whole),
	}));
	appTemplates = {
		builtIn: all.filter(({ isBlank }) => !isBlank),
		blank: all
			.filter(({ isBlank }) => isBlank)
			.map((template) => ({ ...template, name: nameOfBlank(template.type) })),
	};
}

/** The app doesn't know the page's language. */
function nameOfBlank(type: TemplateType): string {
	switch (type) {
		case 'pennar':
			return _('Blank document');
		case 'tavlo':
			return _('Blank spreadsheet');
		case 'slidra':
			return _('Blank presentation');
		case 'sketo':
			return _('Blank drawing');
	}
}

export function isTemplate(value: unknown): value is Template & { isBlank?: boolean } {
	if (typeof value !== 'object' || value === null) return false;
	const { preview = '', previewFallbacks = [], ...template } = value as Record<keyof Template, unknown>;
	return (
		[template.id, template.name, template.path, template.basename, template.searchText, preview].every(
			(text) => typeof text === 'string',
		) &&
		Array.isArray(previewFallbacks) &&
		previewFallbacks.every((text) => typeof text === 'string') &&
		templateTypes.includes(template.type as TemplateType)
	);
}

// --- People's own

export function readUserTemplates(): Template[] {
	return readOrNone(TEMPLATES_KEY).filter(isTemplate);
}

/** Whether there was room for it. */
export async function addUserTemplate(
	{ fileName, type, content }: PickedFile,
	name: string,
): Promise<boolean> {
	try {
		const path = await dataAddressOf(content);
		const template = { id: newId(), type, path, ...namesOf(name, fileName) };
		changeList(TEMPLATES_KEY, (all) => [...all, template]);
		return true;
	} catch (error) {
		app.console.error('Failed to add a template:', error);
		return false;
	}
}

/** Documents that begin with it get the new name, too. */
export function renameUserTemplate({ id, basename }: Template, name: string): boolean {
	return tryChange(TEMPLATES_KEY, (all) =>
		all.map((template) => (hasId(template, id) ? { ...template, ...namesOf(name, basename) } : template)),
	);
}

export function removeUserTemplate({ id }: Template): boolean {
	return tryChange(TEMPLATES_KEY, (all) => all.filter((template) => !hasId(template, id)));
}

const namesOf = (name: string, fileName: string) => ({
	name,
	basename: name + endingOf(fileName),
	searchText: name.toLowerCase(),
});

// --- Favourites, the latest one last

export const readFavorites = (): unknown[] => readOrNone(FAVORITES_KEY);

export function toggleFavorite({ id }: Template): void {
	tryChange(FAVORITES_KEY, (all) => (all.includes(id) ? all.filter((each) => each !== id) : [...all, id]));
}

function readOrNone(key: string): unknown[] {
	try {
		return readList(key);
	} catch (error) {
		app.console.error(`Failed to read ${key}:`, error);
		return [];
	}
}

function tryChange(key: string, change: (all: unknown[]) => unknown[]): boolean {
	try {
		changeList(key, change);
		return true;
	} catch (error) {
		app.console.error(`Failed to change ${key}:`, error);
		return false;
	}
}
