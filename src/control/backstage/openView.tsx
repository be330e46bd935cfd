/** The view "open": documents from this computer, and from the clouds where people keep theirs. */

import { _ } from '../../core/translate';
import { Fragment, h } from '../../dom/markup';
import type { Child } from '../../dom/markupTypes';
import { inlineIcon } from './icons';
import { dataAddressOf, openCopy, pickFile } from './opening';
import { publishBuilders, sectionHeader } from './shared';
import type { BackstageShell } from './shell';

/**
 * Draws the tiles from which a document can be opened: one for a file of this computer, and one
 * for each cloud account. The accounts and what their tiles do come from the caller; openView adds
 * the way to open a local file. openTile is the common form of both kinds, and cloudTile puts a
 * second button for changes beside it.
 */
interface CloudTile {
	/** Of the account. */
	id: string;
	kind: string;
	typeName: string;
	userName: string;
	/** The picture of the account. */
	icon?: Element;
	onClick: () => void;
	onEdit: () => void;
}

interface OpenTile {
	label: string;
	subtitle?: string;
	extraClass?: string;
	/** It only shows what a tile will look like. */
	inert?: boolean;
	icon?: Element;
	iconName?: string;
	onClick?: () => void;
}

export interface AccountTiles {
	cloudTiles: readonly CloudTile[];
	onAddCloudClick: () => void;
}

export function openView(shell: BackstageShell, accounts: AccountTiles): HTMLElement {
	// The accounts bring their own callbacks, so the drawing function knows neither the shell nor
	// where accounts are kept.
	return openTiles({ onOpenLocal: () => void openFromComputer(shell), ...accounts });
}

async function openFromComputer({ controller }: BackstageShell): Promise<void> {
	const file = await pickFile();
	// Whoever closes the file dialog without a choice stays in the backstage.
	if (!file) return;
	// The whole file is read before the backstage goes, so the view is still there while that
	// takes time. The name must be passed along, as a data address holds none.
	const address = await dataAddressOf(file);
	controller.hide();
	openCopy(address, file.name);
}

function openTiles(props: AccountTiles & { onOpenLocal: () => void }): HTMLElement {
	return (
		<div class="backstage-open">
			{sectionHeader(_('Open'), _('Open a document from your computer or a cloud location.'))}
			<div class="backstage-open-tiles-row">
				{openTile({
					label: _('Open File from Computer'),
					iconName: 'lc_open.svg',
					onClick: props.onOpenLocal,
				})}
				<hr class="backstage-open-tiles-separator" aria-orientation="vertical" />
				{props.cloudTiles.map(cloudTile)}
			</div>
			<div class="backstage-open-actions-row">
				<div class="backstage-open-actions-divider" />
				<button type="button" class="backstage-open-add-cloud-button" onClick={props.onAddCloudClick}>
					{_('Add Cloud +')}
				</button>
			</div>
		</div>
	);
}

/**
 * An icon that is given wins over iconName, which is looked up among the icons of the backstage.
 */
export function openTile(options: OpenTile): HTMLElement {
	const { label, subtitle, extraClass, inert, icon, iconName = '', onClick } = options;
	// With the extra class is-cloud-provider this gives "backstage-open-tile is-cloud-provider";
	// without one, no space is left at the end.
	const name = `backstage-open-tile${extraClass ? ` ${extraClass}` : ''}`;
	const content = tileContent(
		icon ?? (
			<span class="backstage-open-tile-icon" aria-hidden="true">
				{inlineIcon(iconName)}
			</span>
		),
		label,
		subtitle,
	);
	// A plain element in place of a button takes no focus and no press, so an onClick given with
	// inert has no effect. Screen readers pass over it.
	if (inert) {
		return (
			<div class={name} aria-hidden="true">
				{content}
			</div>
		);
	}
	return (
		<button type="button" class={name} onClick={onClick}>
			{content}
		</button>
	);
}

function tileContent(icon: Child, label: string, subtitle?: string): Child {
	// The space before the subtitle keeps the two texts apart where they are read as one, as in
	// the name of the button. The direction of the subtitle follows its own text, since a user
	// name may be in another script than the label.
	return (
		<>
			{icon}
			<span class="backstage-open-tile-label">{label}</span>
			{subtitle && [
				' ',
				<span class="backstage-open-tile-sublabel" dir="auto">
					{subtitle}
				</span>,
			]}
		</>
	);
}

/** Two buttons in one frame: one opens the account, the other one changes it. */
function cloudTile({ typeName, userName, icon, onClick, onEdit }: CloudTile): HTMLElement {
	// The two buttons stand side by side in the frame, as a button can't hold another one. The
	// second shows just an icon, so this text is its name for screen readers and its tooltip.
	const edit = _('Edit account');
	return (
		<div class="backstage-open-tile-frame">
			{openTile({ label: typeName, subtitle: userName, extraClass: 'is-cloud-provider', icon, onClick })}
			<button type="button" class="backstage-open-tile-edit" aria-label={edit} title={edit} onClick={onEdit}>
				<span class="backstage-open-tile-edit-icon" aria-hidden="true">
					{inlineIcon('lc_editdoc.svg')}
				</span>
			</button>
		</div>
	);
}

// Under the name openView, pages get the drawing function, which takes plain properties and no
// shell.
publishBuilders({ openView: openTiles, openTile });
