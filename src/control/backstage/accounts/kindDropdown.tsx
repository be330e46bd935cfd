/** The field for the service of an account. New services can come while it is open. */

import { h } from '../../../dom/markup';
import { publishBuilders } from '../shared';
import { defaultKind, icon, isListKnown, label, list, offeredKind, refreshList } from './cloudKinds';

/** `initialValue` is null for a new account; `labelledBy` is the id of the field's label. */
export function kindDropdown(
	initialValue: string | null,
	labelledBy: string,
): { element: HTMLElement; getValue: () => string } {
	const startKind = () => (initialValue === null ? defaultKind() : offeredKind(initialValue));
	let current = startKind();
	let isChosen = false;

	const toggle = (
		<button
			type="button"
			class="backstage-modal-dropdown-toggle"
			id={`${labelledBy}-value`}
			aria-haspopup="listbox"
			aria-expanded="false"
			// Its name says what is chosen, too.
			aria-labelledby={`${labelledBy} ${labelledBy}-value`}
			onClick={() => (isOpen() ? close() : open())}
		/>
	);
	const options = <div class="backstage-modal-dropdown-list" role="listbox" aria-labelledby={labelledBy} />;
	const element = (
		<div class="backstage-modal-dropdown">
			{toggle}
			{options}
		</div>
	);

	const isOpen = () => element.classList.contains('is-open');
	const optionOf = (kind: string) =>
		[...options.children].find((option) => (option as HTMLElement).dataset.value === kind) as HTMLElement;

	const onPress = ({ target }: MouseEvent) => {
		if (!element.contains(target as Node)) close();
	};

	function open(): void {
		element.classList.add('is-open');
		toggle.ariaExpanded = 'true';
		document.addEventListener('mousedown', onPress, true);
		optionOf(current).focus();
	}

	function close(): void {
		element.classList.remove('is-open');
		toggle.ariaExpanded = 'false';
		document.removeEventListener('mousedown', onPress, true);
	}

	function choose(kind: string): void {
		current = kind;
		isChosen = true;
		build();
		close();
		toggle.focus();
	}

	function build(): void {
		toggle.replaceChildren(
			icon(current, 'backstage-modal-dropdown-icon'),
			<span class="backstage-modal-dropdown-label">{label(current)}</span>,
			<span aria-hidden="true">▾</span>,
		);
		options.replaceChildren(
			...list().map(({ kind, label }) => (
				// biome-ignore lint/a11y/useFocusableInteractive: it only knows the attribute's name in scripts.
				<div
					class="backstage-modal-dropdown-option"
					role="option"
					data-value={kind}
					tabindex={0}
					aria-selected={String(kind === current)}
					onClick={() => choose(kind)}
					onKeyDown={(event) => {
						if (event.key !== 'Enter' && event.key !== ' ') return;
						event.preventDefault();
						choose(kind);
					}}
				>
					{icon(kind, 'backstage-modal-dropdown-icon')}
					{label}
				</div>
			)),
		);
	}

	element.addEventListener('keydown', (event) => {
		if (event.key !== 'Escape' || !isOpen()) return;
		event.preventDefault();
		event.stopPropagation();
		close();
		toggle.focus();
	});

	/** Who is about to choose goes on where they are, if that service is still there. */
	function takeNewList(): void {
		const focused = options.contains(document.activeElement)
			? (document.activeElement as HTMLElement).dataset.value
			: undefined;
		current = isChosen ? offeredKind(current) : startKind();
		build();
		if (focused !== undefined) (optionOf(focused) ?? optionOf(current)).focus();
	}

	build();
	void refreshList().then((hasChanged) => {
		if (hasChanged && element.isConnected) takeNewList();
	});

	return {
		element,
		// Without a list nobody knows whether the account's service is still on offer.
		getValue: () => (initialValue !== null && !isChosen && !isListKnown() ? initialValue : current),
	};
}

publishBuilders({ kindDropdown });
