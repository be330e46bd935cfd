/*
 * Builds a group of buttons from which at most one design is chosen for an outline card. The
 * choice lives in card.design, which decideOutline() reads on approval, and the pressed states are
 * derived from it again after each change. The group is returned at once with only the button for
 * no design, and the others join it when the panel's template request resolves.
 */
import { _ } from '../../../core/translate';
import { h } from '../../../dom/markup';
import type { OutlineCard } from '../AIChatMessage';
import type { AIChatSidebar } from '../AIChatSidebar';
import type { DesignTemplate } from './templates';

/** For the slides of an outline. The designs come when the engine has named them. */
export function makeDesignPicker(panel: AIChatSidebar, card: OutlineCard): HTMLElement {
	const grid = (
		<fieldset class="aichat-template-picker">
			<legend>{_('Design (optional):')}</legend>
		</fieldset>
	) as HTMLElement;
	const buttons: { name?: string; button: HTMLElement }[] = [];
	const mark = () => {
		// The button for no design has an undefined name, so it is the pressed one while
		// card.design is unset.
		for (const { name, button } of buttons) button.ariaPressed = String(name === card.design);
	};
	const add = (label: string, { name, thumbnail }: Partial<DesignTemplate>) => {
		const pick = () => {
			card.design = name;
			mark();
		};
		const picture = thumbnail?.startsWith('data:image/') ? thumbnail : undefined;
		const button = (
			<button type="button" class="aichat-template-card" data-vexatip={label} onClick={pick}>
				{picture && <img class="aichat-template-thumb" src={picture} alt="" />}
				{name ?? _('No design')}
			</button>
		) as HTMLElement;
		buttons.push({ name, button });
		return button;
	};
	const none = add(_('Continue without a design template'), {});
	grid.append(none);
	mark();
	void panel.fetchDesignTemplates().then((templates) => {
		// Inserted before the first button, so the choice of no design ends up last.
		none.before(...templates.map((template) => add(template.name, template)));
		mark();
	});
	return grid;
}
