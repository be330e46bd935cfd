/** What the views and dialogs of the backstage have in common. */

import { _ } from '../../core/translate';
import { Fragment, h } from '../../dom/markup';
import type { Child } from '../../dom/markupTypes';

/** A dialog over the backstage. Whoever shows it says in `onDismiss` what Escape and a click beside it do. */
export interface Overlay extends HTMLElement {
	onDismiss(): void;
}

declare global {
	interface Window {
		/** The builders of the backstage, for pages of brands. */
		BackstageTemplates?: Record<string, unknown>;
	}
}

export function publishBuilders(builders: Record<string, unknown>): void {
	window.BackstageTemplates = { ...window.BackstageTemplates, ...builders };
}

export const sectionHeader = (title: string, description?: string): DocumentFragment =>
	(
		<>
			<h2 class="backstage-content-title">{title}</h2>
			{description && <p class="backstage-content-description">{description}</p>}
		</>
	) as unknown as DocumentFragment;

export const primaryButton = (label: string, onClick: () => void): HTMLElement =>
	(
		<button type="button" class="backstage-property-button" onClick={onClick}>
			{label}
		</button>
	) as HTMLElement;

export const templatesLoading = (): HTMLElement =>
	(
		<div class="backstage-templates-empty">
			<p>{_('Loading templates…')}</p>
		</div>
	) as HTMLElement;

export const snackbar = (text: string): HTMLElement =>
	(
		<div class="backstage-snackbar" role="status">
			{text}
		</div>
	) as HTMLElement;

export const emptyRecentDocs = (): HTMLElement =>
	(
		<p class="backstage-content-description">{_('Recently opened documents will appear here')}</p>
	) as HTMLElement;

export function modalShell({
	titleId,
	title,
	onDismiss,
	children,
}: {
	titleId: string;
	title: string;
	onDismiss: () => void;
	children?: Child;
}): Overlay {
	const overlay = (
		<div class="backstage-modal-overlay">
			<div class="backstage-modal" role="dialog" aria-modal="true" aria-labelledby={titleId}>
				<h2 class="backstage-modal-title" id={titleId}>
					{title}
				</h2>
				{children}
			</div>
		</div>
	) as Overlay;
	overlay.onDismiss = onDismiss;
	// Selecting text in a field may end beside the dialog.
	let isPressedBeside = false;
	overlay.addEventListener('mousedown', ({ target }) => {
		isPressedBeside = target === overlay;
	});
	overlay.addEventListener('click', ({ target }) => {
		if (target === overlay && isPressedBeside) overlay.onDismiss();
	});
	return overlay;
}

/** Who asked to remove something by mistake has the way back under their finger. */
export function removeActions({
	onCancel,
	onConfirm,
}: {
	onCancel: () => void;
	onConfirm: () => void;
}): HTMLElement {
	const cancel = (
		<button type="button" class="button backstage-modal-cancel" onClick={onCancel}>
			{_('Cancel')}
		</button>
	) as HTMLElement;
	setTimeout(() => cancel.focus());
	return (
		<div class="backstage-modal-actions">
			{cancel}
			<button type="button" class="button button-danger" onClick={onConfirm}>
				{_('Remove')}
			</button>
		</div>
	) as HTMLElement;
}

publishBuilders({
	sectionHeader,
	primaryButton,
	templatesLoading,
	snackbar,
	emptyRecentDocs,
	modalShell,
	removeActions,
});
