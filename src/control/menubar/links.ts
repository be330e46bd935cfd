/** The marks of a built entry. It is a list item with one link; a submenu is the list behind that. */

export function isShown(link: HTMLElement): boolean {
	return !link.hidden && !link.parentElement?.hidden;
}

export function setDisabled(link: HTMLElement, isDisabled: boolean): void {
	link.classList.toggle('disabled', isDisabled);
	link.ariaDisabled = isDisabled ? 'true' : null;
}

export function isChecked(link: HTMLElement): boolean {
	return link.classList.contains('qf-menu-item-checked');
}

export function setChecked(link: HTMLElement, isOn: boolean): void {
	link.classList.toggle('qf-menu-item-checked', isOn);
	link.role = isOn ? 'menuitemcheckbox' : 'menuitem';
	link.ariaChecked = isOn ? 'true' : null;
}

/** Shown and usable, or neither. */
export function setOffered(link: HTMLElement, isOffered: boolean): void {
	link.hidden = !isOffered;
	setDisabled(link, !isOffered);
}
