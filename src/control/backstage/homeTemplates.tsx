/** The first row of the view "home": what a new document can begin with. */

import { _ } from '../../core/translate';
import { h } from '../../dom/markup';
import { publishBuilders } from './shared';
import { type FavoriteState, type Template, templateCard } from './templates/templateCard';

interface HomeTemplates {
	favoriteTemplates: readonly Template[];
	blankTemplates: readonly Template[];
	onTemplateClick: (template: Template) => void;
	/**
	 * Asked for favourites only, each time the section is built; undefined goes on to the card as
	 * it is.
	 */
	favoriteState: (template: Template) => FavoriteState | undefined;
	onMoreTemplatesClick: () => void;
}

/**
 * Favourites come before blank templates in the one row. A template in both lists gets two cards,
 * as nothing compares them. With both lists empty the row is empty, but the button to more
 * templates stays.
 */
export function homeTemplatesSection(props: HomeTemplates): HTMLElement {
	const { favoriteTemplates, blankTemplates, onTemplateClick, favoriteState } = props;
	return (
		<div class="backstage-home-templates">
			<div class="backstage-home-templates-row">
				{favoriteTemplates.map((template) =>
					templateCard(template, () => onTemplateClick(template), { favorite: favoriteState(template) }),
				)}
				{blankTemplates.map((template) =>
					templateCard(template, () => onTemplateClick(template), { isBlank: true }),
				)}
			</div>
			<div class="backstage-home-more-templates">
				<div class="backstage-home-divider" />
				<button type="button" class="backstage-home-more-button" onClick={props.onMoreTemplatesClick}>
					{_('More templates')}
				</button>
			</div>
		</div>
	);
}

publishBuilders({ homeTemplatesSection });
