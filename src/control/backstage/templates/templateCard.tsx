/** A template as people see it wherever there are some: its picture and its name, which open it, and perhaps a star. */

import { iconAddresses } from '../../../app/icons/iconAddresses';
import { _ } from '../../../core/translate';
import { h } from '../../../dom/markup';
import type { TemplateType } from '../documentTypes';
import { inlineIcon } from '../icons';
import { publishBuilders } from '../shared';
import './templateCard.css';

export interface Template {
	/** Of its card, too. */
	id: string;
	name: string;
	type: TemplateType;
	/** Address of a picture. */
	preview?: string;
	/** Tried in their order when that can't be had. */
	previewFallbacks?: readonly string[];
	/** Where its file is. */
	path: string;
	/** What its file is called. */
	basename: string;
	/** In small letters. */
	searchText: string;
}

export interface FavoriteState {
	isFavorite: boolean;
	onToggle: () => void;
}

interface CardOptions {
	isBlank?: boolean;
	favorite?: FavoriteState;
}

const typePictures: Record<TemplateType, string> = {
	pennar: 'x-zidevo-document.svg',
	tavlo: 'x-zidevo-spreadsheet.svg',
	slidra: 'x-zidevo-presentation.svg',
	sketo: 'x-zidevo-drawing.svg',
};

export function templateCard(
	template: Template,
	onClick: () => void,
	{ isBlank, favorite }: CardOptions = {},
): HTMLElement {
	const { id, name } = template;
	const states = [isBlank && 'is-blank', favorite?.isFavorite && 'is-favorite'].filter(Boolean);
	return (
		// biome-ignore lint/a11y/useSemanticElements: it is no part of a form.
		<div class={['backstage-template-card', ...states].join(' ')} id={id} role="group" aria-label={name}>
			<button type="button" class="template-open" onClick={onClick}>
				<span class="template-thumbnail">
					<span class="template-preview-frame">{picture(template)}</span>
				</span>
				<span class="template-name" dir="auto">
					{name}
				</span>
			</button>
			{favorite && star(`${id}-star`, favorite)}
		</div>
	);
}

/** The name beside it says all. */
function picture({ type, preview, previewFallbacks = [] }: Template): HTMLImageElement {
	const others = [...previewFallbacks];
	const image = document.createElement('img');
	image.alt = '';
	image.loading = 'lazy';
	image.className = !preview ? 'is-type-icon' : type === 'pennar' ? 'is-page' : 'is-landscape';
	image.addEventListener('error', () => {
		const next = others.shift();
		if (next) image.src = next;
	});
	image.addEventListener('load', () => {
		if (image.className !== 'is-type-icon') {
			image.className = image.naturalWidth >= image.naturalHeight ? 'is-landscape' : 'is-page';
		}
	});
	image.src = preview || iconAddresses.getImageURL(typePictures[type] ?? typePictures.pennar);
	return image;
}

/** By its id the focus finds it again when there is one more favourite. */
function star(id: string, { isFavorite, onToggle }: FavoriteState): HTMLElement {
	const label = isFavorite ? _('Remove from favorites') : _('Add to favorites');
	return (
		<button
			type="button"
			class="backstage-template-favorite"
			id={id}
			aria-pressed={isFavorite ? 'true' : 'false'}
			aria-label={label}
			title={label}
			onClick={onToggle}
		>
			{inlineIcon(isFavorite ? 'lc_starred.svg' : 'lc_star.svg')}
		</button>
	);
}

publishBuilders({ templateCard });
