/** What the view "new" is made of: favourites and blank documents, a search, and all templates by where they come from. */

import { _ } from '../../../core/translate';
import { h } from '../../../dom/markup';
import type { AccountTemplates } from '../accounts/accountPresets';
import type { CloudAccount } from '../accounts/storedAccounts';
import { publishBuilders } from '../shared';
import { myTemplatesSection } from './myTemplates';
import { type FavoriteState, type Template, templateCard } from './templateCard';
import './templates.css';
import { filterChips, noneFound, searchInput, type TemplateFilter } from './templateSearch';

type OnTemplate = (template: Template) => void;
/**
 * Without a state, the card gets no star.
 */
type FavoriteStateOf = (template: Template) => FavoriteState | undefined;

interface AccountSection {
	heading: string;
	templates: readonly Template[];
}

/**
 * `sections` comes ready-made, so the caller can keep hold of that element and replace it alone
 * while somebody types. The search field then stays in the page with its focus and cursor.
 */
export function templateExplorer(props: {
	startRow: Element;
	searchQuery: string;
	onSearchInput: (text: string) => void;
	filter: TemplateFilter;
	onFilterChange: (filter: TemplateFilter) => void;
	sections: Element;
}): HTMLElement {
	return (
		<div class="backstage-template-explorer">
			{props.startRow}
			<h3 class="backstage-templates-heading">{_('Templates')}</h3>
			<div class="template-search-bar">
				{searchInput(props.searchQuery, _('Search templates'), props.onSearchInput)}
				{filterChips(props.filter, props.onFilterChange)}
			</div>
			{props.sections}
		</div>
	);
}

/**
 * Favourites come first, in the order given, then the blank documents. Only the favourite's card
 * gets the id with the prefix: click and star are handed the template as it was, because
 * favourites are stored by the plain id.
 */
export function newViewStartRow({
	favoriteTemplates,
	blankTemplates,
	onTemplateClick,
	favoriteState,
}: {
	favoriteTemplates: readonly Template[];
	blankTemplates: readonly Template[];
	onTemplateClick: OnTemplate;
	favoriteState: FavoriteStateOf;
}): HTMLElement {
	return (
		<div class="template-blank-row">
			{favoriteTemplates.map((template) =>
				// It stands in its section as well.
				templateCard({ ...template, id: `favorite-${template.id}` }, () => onTemplateClick(template), {
					favorite: favoriteState(template),
				}),
			)}
			{blankTemplates.map((template) =>
				templateCard(template, () => onTemplateClick(template), { isBlank: true }),
			)}
		</div>
	);
}

/**
 * The order is one's own templates, those of accounts, then the built-in ones. An account with
 * nothing left after the search loses its heading as well, while the built-in heading stays and
 * has a message below it when nothing matches. Cards of accounts are made without a star. What
 * comes in is already filtered; `searchQuery` only serves that message.
 */
export function templateSections(props: {
	/** Without them there is no section for them; an empty one is there to add some. */
	userTemplates?: readonly Template[];
	onAddTemplate: () => void;
	onManageTemplates: () => void;
	accountSections: readonly AccountSection[];
	builtInTemplates: readonly Template[];
	searchQuery: string;
	onClick: OnTemplate;
	favoriteState: FavoriteStateOf;
}): HTMLElement {
	// `userTemplates` is tested for being there, not for its length: an empty list still gives the
	// section with its card for adding.
	const { userTemplates, onClick, favoriteState } = props;
	return (
		<div class="backstage-template-sections">
			{userTemplates &&
				myTemplatesSection({
					templates: userTemplates,
					onTemplateClick: onClick,
					onAddClick: props.onAddTemplate,
					onManageClick: props.onManageTemplates,
					favoriteState,
				})}
			{props.accountSections
				.filter(({ templates }) => templates.length > 0)
				.map(({ heading, templates }) => [
					sectionHead(heading),
					<div class="backstage-templates-grid backstage-account-templates-grid">
						{templates.map((template) => templateCard(template, () => onClick(template)))}
					</div>,
				])}
			{sectionHead(_('Built-in templates'))}
			{templateGrid(props.builtInTemplates, props)}
		</div>
	);
}

/** Templates that came with accounts, by account; those of accounts that are gone show nowhere. */
export function accountTemplateSections(
	stored: readonly AccountTemplates[],
	accounts: readonly Pick<CloudAccount, 'id' | 'name'>[],
): AccountSection[] {
	// `flatMap` lets one callback both drop and convert: the empty array leaves no trace, the
	// object becomes one section.
	return stored.flatMap(({ account: id, templates }) => {
		const account = accounts.find((each) => each.id === id);
		if (!account) return [];
		// The name is put in by a function because `replace` gives `$` a meaning in a plain
		// string: an account called "A$&B" would come out as "From A%1B". The id contains the
		// account's, so that two accounts can each have a template "1" without their cards sharing
		// an id. `basename` equals `name` here, which tells `newFileName` to take the ending from
		// the path. The account's name is in `searchText`, so searching for it finds all its
		// templates, and it is in small letters because the query is, too.
		return {
			heading: _('From %1').replace('%1', () => account.name),
			templates: templates.map((template) => ({
				...template,
				id: `account-template-${id}-${template.id}`,
				basename: template.name,
				searchText: `${template.name} ${template.type} ${account.name}`.toLowerCase(),
			})),
		};
	});
}

const sectionHead = (title: string): HTMLElement => (
	<div class="backstage-template-section-header">
		<h4 class="backstage-template-section-title">{title}</h4>
	</div>
);

/**
 * The message for an empty list stands inside the grid, so the section keeps its element either
 * way.
 */
function templateGrid(
	templates: readonly Template[],
	{
		searchQuery,
		onClick,
		favoriteState,
	}: { searchQuery: string; onClick: OnTemplate; favoriteState: FavoriteStateOf },
): HTMLElement {
	return (
		<div class="backstage-templates-grid">
			{templates.map((template) =>
				templateCard(template, () => onClick(template), { favorite: favoriteState(template) }),
			)}
			{templates.length === 0 && <div class="template-grid-empty">{noneFound(searchQuery)}</div>}
		</div>
	);
}

publishBuilders({
	templateExplorer,
	newViewStartRow,
	templateSections,
	accountTemplateSections,
	templateGrid,
});
