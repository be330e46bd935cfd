/** The templates that people have added themselves: their part of the view "new", and the page where they are changed. */

import { _ } from '../../../core/translate';
import { h } from '../../../dom/markup';
import type { TemplateType } from '../documentTypes';
import { inlineIcon } from '../icons';
import { publishBuilders } from '../shared';
import { type FavoriteState, type Template, templateCard } from './templateCard';
import { filterChips, noneFound, searchInput, type TemplateFilter, typeLabel } from './templateSearch';

/**
 * Gives two neighbours, heading and grid, with no element around them; `templateSections` puts
 * them among its own. The card for adding comes first and is there even when the search leaves no
 * template, so this grid needs no message of its own, unlike the built-in one.
 */
export function myTemplatesSection(props: {
	templates: readonly Template[];
	onTemplateClick: (template: Template) => void;
	onAddClick: () => void;
	onManageClick: () => void;
	favoriteState: (template: Template) => FavoriteState | undefined;
}): Element[] {
	// `NewView` finds the button "Manage" by its class `backstage-manage-templates-button` to
	// focus it when people come back from managing. Renaming the class here alone would lose that
	// focus without an error.
	const { templates, onTemplateClick, favoriteState } = props;
	return [
		<div class="backstage-template-section-header">
			<h4 class="backstage-template-section-title">{_('My templates')}</h4>
			<button type="button" class="button backstage-manage-templates-button" onClick={props.onManageClick}>
				{_('Manage')}
			</button>
		</div>,
		<div class="backstage-templates-grid backstage-my-templates-grid">
			{addTemplateCard(props.onAddClick)}
			{templates.map((template) =>
				templateCard(template, () => onTemplateClick(template), { favorite: favoriteState(template) }),
			)}
		</div>,
	];
}

/**
 * Looks like a template's card by using the same classes, but has no id and no star, as there is
 * no template behind it.
 */
export function addTemplateCard(onClick: () => void): HTMLElement {
	return (
		<div class="backstage-template-card backstage-add-template-card">
			<button type="button" class="template-open" onClick={onClick}>
				<span class="template-thumbnail" aria-hidden="true">
					<span class="backstage-add-template-plus">{inlineIcon('lc_insertmobile.svg')}</span>
				</span>
				<span class="template-name">{_('Add template')}</span>
			</button>
		</div>
	);
}

/**
 * `hasTemplates` is about everything stored, not about what the search has left. With three
 * templates and a search that fits none, it is still true: the search bar remains, so that the
 * text can be changed, and the list itself says that nothing was found. Only when nothing is
 * stored at all do the bar and the list give way to the explanation.
 */
export function manageTemplatesView(props: {
	onBack: () => void;
	onAdd: () => void;
	hasTemplates: boolean;
	searchQuery: string;
	onSearchInput: (text: string) => void;
	filter: TemplateFilter;
	onFilterChange: (filter: TemplateFilter) => void;
	/**
	 * Built by the caller, who replaces it in the page at each change of search or filter. It is
	 * left out when `hasTemplates` is false.
	 */
	list: Element;
}): HTMLElement {
	const { hasTemplates } = props;
	// Used twice, as the name for screen readers and as the tooltip, because the button shows
	// nothing but an icon.
	const back = _('Back');
	// The class `backstage-manage-templates-back` is also what `NewView` looks for to set the
	// focus when this page opens.
	return (
		<div class="backstage-manage-templates">
			<div class="backstage-manage-templates-title">
				<button
					type="button"
					class="backstage-manage-templates-back"
					aria-label={back}
					title={back}
					onClick={props.onBack}
				>
					<span class="backstage-sidebar-back-icon" aria-hidden="true">
						{inlineIcon('lc_back.svg')}
					</span>
				</button>
				<h2 class="backstage-content-title">{_('Manage templates')}</h2>
				<button type="button" class="button backstage-manage-add-template-button" onClick={props.onAdd}>
					<span aria-hidden="true">{inlineIcon('lc_insertmobile.svg')}</span>
					{_('Add template')}
				</button>
			</div>
			<p class="backstage-content-description">
				{hasTemplates
					? _("Rename or remove the templates you added. Built-in templates can't be changed.")
					: _('Templates you add will appear here and in New.')}
			</p>
			{hasTemplates ? (
				[
					<div class="template-search-bar">
						{searchInput(props.searchQuery, _('Search my templates'), props.onSearchInput)}
						{filterChips(props.filter, props.onFilterChange)}
					</div>,
					props.list,
				]
			) : (
				<div class="backstage-manage-templates-empty">
					<h3 class="backstage-manage-templates-empty-title">{_('No templates yet')}</h3>
					<p>{_('Add a template to start new documents from your own layout.')}</p>
				</div>
			)}
		</div>
	);
}

/**
 * Expects templates that are already filtered; `searchQuery` is only needed for the message. An
 * empty list gives a paragraph in place of the table, so the caller can rely on getting one
 * element that it can replace later.
 */
export function manageTemplatesList(props: {
	templates: readonly Template[];
	searchQuery: string;
	onRename: (template: Template) => void;
	onRemove: (template: Template) => void;
}): HTMLElement {
	const { templates, searchQuery } = props;
	if (templates.length === 0) return <p class="template-grid-empty">{noneFound(searchQuery)}</p>;
	return (
		<table class="backstage-manage-templates-table">
			<thead class="backstage-recent-documents-header">
				<tr class="backstage-recent-documents-header-row">
					<th class="backstage-recent-documents-header-cell">{_('Name')}</th>
					<th class="backstage-recent-documents-header-cell">{_('Type')}</th>
					<th class="backstage-recent-documents-header-cell">
						<span class="visuallyhidden">{_('Actions')}</span>
					</th>
				</tr>
			</thead>
			<tbody>{templates.map((template) => manageRow(template, props))}</tbody>
		</table>
	);
}

/**
 * The row's id has a prefix of its own, because the plain id belongs to the template's card in the
 * gallery. The type stands in the row as a word, too, which is why its icon can be hidden from
 * screen readers.
 */
function manageRow(
	template: Template,
	{ onRename, onRemove }: { onRename: (template: Template) => void; onRemove: (template: Template) => void },
): HTMLElement {
	const { id, name, type } = template;
	return (
		<tr class="backstage-manage-templates-row" id={`backstage-user-template-${id}`}>
			<td class="backstage-manage-templates-name">
				<div class="backstage-manage-templates-name-wrapper">
					{typeIcon(type)}
					<span class="backstage-recent-document-name-text" dir="auto">
						{name}
					</span>
				</div>
			</td>
			<td>
				<span class="backstage-template-type-tag">{typeLabel(type)}</span>
			</td>
			<td class="backstage-manage-templates-row-actions">
				{rowButton('rename', _('Rename'), 'lc_renamedocument.svg', template, onRename)}
				{rowButton('remove', _('Remove'), 'lc_deletepage.svg', template, onRemove)}
			</td>
		</tr>
	);
}

/**
 * `action` only goes into the class, and what happens is up to `run`. It gets the whole template,
 * since the dialogs need the name and the change in storage needs the id.
 */
function rowButton(
	action: string,
	label: string,
	icon: string,
	template: Template,
	run: (template: Template) => void,
): HTMLElement {
	return (
		<button
			type="button"
			class={`button backstage-${action}-template-button`}
			// Who hears one button after the other has to know whose it is.
			aria-label={`${label} (${template.name})`}
			onClick={() => run(template)}
		>
			<span class="backstage-template-action-icon" aria-hidden="true">
				{inlineIcon(icon)}
			</span>
			{label}
		</button>
	);
}

/**
 * An empty element: the picture depends on the class that ends in the type. It is hidden from
 * screen readers, so whoever uses it has to name the type in text beside it, as the row and the
 * dialog for adding do.
 */
export const typeIcon = (type: TemplateType): HTMLElement => (
	<span class={`backstage-recent-document-icon backstage-doc-icon-${type}`} aria-hidden="true" />
);

publishBuilders({ myTemplatesSection, addTemplateCard, manageTemplatesView, manageTemplatesList });
