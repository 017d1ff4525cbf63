/*
 * Provides the section headers in three looks, all of them h2 elements, so the size is a matter of
 * style and not of heading level.
 */
import type { ReactNode } from 'react';
import { classes } from '../classes.ts';
import { unbroken } from '../unbroken.tsx';
import './sectionHeaders.css';

interface SectionHeaderProps {
  className?: string;
  children?: ReactNode;
}

export function SectionHeaderSmall({ className, children }: SectionHeaderProps) {
  return <h2 className={classes('section_header small', className)}>{unbroken(children)}</h2>;
}

export function SectionHeaderMain({ children }: SectionHeaderProps) {
  return <h2 className="section_header main">{unbroken(children)}</h2>;
}

export function SectionHeaderLarge({ children }: SectionHeaderProps) {
  return <h2 className="section_header large">{unbroken(children)}</h2>;
}

/**
 * Holds the header and its content together in one section; the header is drawn even when no title
 * is given.
 */
export function SectionHeaderWithContent({ title, children }: { title?: ReactNode; children?: ReactNode }) {
  return (
    <section>
      <SectionHeaderSmall>{title}</SectionHeaderSmall>
      {children}
    </section>
  );
}
