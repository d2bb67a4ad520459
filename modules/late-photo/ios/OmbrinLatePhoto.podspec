Pod::Spec.new do |s|
  s.name           = 'OmbrinLatePhoto'
  s.version        = '1.0.0'
  s.summary        = 'Whether a photo is still on its way'
  s.license        = 'UNLICENSED'
  s.author         = 'Ombrin'
  s.homepage       = 'https://docs.expo.dev/modules/'
  s.platforms      = { :ios => '16.4' }
  s.swift_version  = '5.9'
  s.source         = { git: '' }
  s.static_framework = true

  s.dependency 'ExpoModulesCore'

  s.source_files = '**/*.swift'
end
