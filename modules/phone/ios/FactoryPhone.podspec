Pod::Spec.new do |s|
  s.name = 'FactoryPhone'
  s.version = '1.0.0'
  s.summary = 'What the app needs of an iPhone and no library has'
  s.author = 'Zivizuz'
  s.homepage = 'https://zivizuz.example'
  s.license = 'UNLICENSED'
  s.platforms = {:ios => '16.4'}
  s.swift_version = '5.9'
  s.source = {git: ''}
  s.static_framework = true
  s.dependency 'ExpoModulesCore'
  s.source_files = '**/*.swift'
end
